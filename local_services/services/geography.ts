/*
 * Answers which countries, provinces and cities there are, from a fixed table in memory. The
 * nested table is flattened once, when the module loads, into lists whose entries point back to
 * their parent; the routes and placeOf search these lists. The ids are built from positions in the
 * table, so its order is part of the data.
 */
import { Refusal } from '../frame/refusal.ts'
import type { Service } from '../frame/service.ts'

interface Country {
  id: string
  name: string
  code: string
  /** The names of the provinces, each with its cities. */
  provinces: Record<string, string[]>
}

/**
 * Ids of provinces and cities follow from the order here. Inserting an entry in the middle shifts
 * the ids after it, and an id that is kept elsewhere would then name another place; appending at
 * the end of a list changes none.
 */
const countries: Country[] = [
  {
    id: 'c1',
    name: 'ایران',
    code: 'IR',
    provinces: {
      تهران: ['تهران', 'شهریار', 'ورامین', 'دماوند'],
      اصفهان: ['اصفهان', 'کاشان', 'نجف‌آباد'],
      فارس: ['شیراز', 'مرودشت', 'لار'],
      'خراسان رضوی': ['مشهد', 'نیشابور', 'سبزوار'],
      'آذربایجان شرقی': ['تبریز', 'مراغه', 'مرند'],
      گیلان: ['رشت', 'بندر انزلی', 'لاهیجان'],
      خوزستان: ['اهواز', 'آبادان', 'دزفول'],
      یزد: ['یزد', 'میبد', 'اردکان'],
      'آذربایجان غربی': ['ارومیه', 'خوی', 'مهاباد'],
      اردبیل: ['اردبیل', 'مشگین‌شهر', 'خلخال'],
      البرز: ['کرج', 'نظرآباد', 'هشتگرد'],
      ایلام: ['ایلام', 'دهلران'],
      بوشهر: ['بوشهر', 'برازجان', 'کنگان'],
      'چهارمحال و بختیاری': ['شهرکرد', 'بروجن'],
      'خراسان جنوبی': ['بیرجند', 'قائن', 'طبس'],
      'خراسان شمالی': ['بجنورد', 'شیروان'],
      زنجان: ['زنجان', 'ابهر'],
      سمنان: ['سمنان', 'شاهرود', 'دامغان'],
      'سیستان و بلوچستان': ['زاهدان', 'چابهار', 'زابل'],
      قزوین: ['قزوین', 'تاکستان'],
      قم: ['قم'],
      کردستان: ['سنندج', 'سقز', 'مریوان'],
      کرمان: ['کرمان', 'رفسنجان', 'سیرجان', 'بم'],
      کرمانشاه: ['کرمانشاه', 'اسلام‌آباد غرب', 'کنگاور'],
      'کهگیلویه و بویراحمد': ['یاسوج', 'دهدشت'],
      گلستان: ['گرگان', 'گنبد کاووس', 'بندر ترکمن'],
      لرستان: ['خرم‌آباد', 'بروجرد', 'دورود'],
      مازندران: ['ساری', 'بابل', 'آمل', 'رامسر'],
      مرکزی: ['اراک', 'ساوه', 'خمین'],
      هرمزگان: ['بندرعباس', 'قشم', 'میناب'],
      همدان: ['همدان', 'ملایر', 'نهاوند'],
    },
  },
  {
    id: 'c2',
    name: 'ترکیه',
    code: 'TR',
    provinces: { استانبول: ['استانبول'], آنکارا: ['آنکارا'], وان: ['وان'] },
  },
]

/**
 * Positions count from 1 within each country: the second province of c1 is c1p2, and the first of
 * c2 is c2p1.
 */
const provinces = countries.flatMap((country) =>
  Object.entries(country.provinces).map(([name, cities], index) => ({
    id: `${country.id}p${index + 1}`,
    country,
    name,
    cities,
  })),
)

/**
 * Extends the id of the province in the same way, so the third city of c1p2 is c1p2t3.
 */
const cities = provinces.flatMap((province) =>
  province.cities.map((name, index) => ({ id: `${province.id}t${index + 1}`, province, name })),
)

/** Returns the names of a city, its province and its country; undefined if there is no such city. */
export function placeOf(cityId: string | null) {
  // Ids are strings, so null matches no city and gives undefined, just like an unknown id.
  const city = cities.find(({ id }) => id === cityId)
  return (
    city && {
      cityName: city.name,
      provinceName: city.province.name,
      countryName: city.province.country.name,
      countryCode: city.province.country.code,
    }
  )
}

export const geography: Service = {
  path: '/security/api/v1',
  start(http) {
    http.get('/Geography/Country', (c) => c.json(countries.map(({ id, name, code }) => ({ id, name, code }))))

    http.get('/Geography/Country/:countryId/Province', (c) => {
      const countryId = c.req.param('countryId')
      const found = provinces.filter(({ country }) => country.id === countryId)
      // Each country in the table has provinces, so an empty result means that the id is unknown.
      // The same reasoning holds for the cities of a province below.
      if (found.length === 0) throw new Refusal('errors.not_found', 404)
      return c.json(found.map(({ id, name }) => ({ id, countryId, name })))
    })

    http.get('/Geography/Province/:provinceId/City', (c) => {
      const provinceId = c.req.param('provinceId')
      const found = cities.filter(({ province }) => province.id === provinceId)
      if (found.length === 0) throw new Refusal('errors.not_found', 404)
      return c.json(found.map(({ id, name }) => ({ id, provinceId, name })))
    })
  },
}
