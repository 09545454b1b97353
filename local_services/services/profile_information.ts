import { fields, matching, nullable, number, oneOf, text, truth, whole } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, type Service } from '../frame/service.ts'
import type { State } from '../frame/state.ts'
import { athlete, coach } from '../people/first_people.ts'
import { placeOf } from './geography.ts'
import { coachNationalId, setNationalId } from './verification/identity.ts'
import { settledIdentityOf } from './verification/inquiry.ts'

const privacyFields = {
  fullNamePublic: truth,
  birthDatePublic: truth,
  genderPublic: truth,
  locationPublic: truth,
  heightPublic: truth,
  weightPublic: truth,
  bloodTypePublic: truth,
}

const informationFields = fields({
  ...privacyFields,
  revision: nullable(whole),
  nationalId: nullable(text),
  fullName: nullable(text),
  birthDate: nullable(matching(/^\d{4}-\d\d-\d\dT00:00:00\.000Z$/)),
  gender: oneOf(0, 1, 2),
  cityId: nullable(text),
  heightCm: nullable(whole),
  weightKg: nullable(number),
  bloodType: nullable(oneOf('A+', 'A-', 'B+', 'B-', 'AB+', 'AB-', 'O+', 'O-')),
})

type Information = ReturnType<typeof informationFields>

const nothingPublic = {
  fullNamePublic: false,
  birthDatePublic: false,
  genderPublic: false,
  locationPublic: false,
  heightPublic: false,
  weightPublic: false,
  bloodTypePublic: false,
}

const first: [string, Information][] = [
  [
    coach.id,
    {
      ...nothingPublic,
      fullNamePublic: true,
      locationPublic: true,
      revision: 1,
      nationalId: coachNationalId,
      fullName: coach.name,
      birthDate: '1988-11-03T00:00:00.000Z',
      gender: 2,
      cityId: 'c1p1t1',
      heightCm: 168,
      weightKg: 61.5,
      bloodType: 'O+',
    },
  ],
  [
    athlete.id,
    {
      ...nothingPublic,
      genderPublic: true,
      revision: 1,
      nationalId: null,
      fullName: athlete.name,
      birthDate: '1996-05-17T00:00:00.000Z',
      gender: 1,
      cityId: 'c1p3t1',
      heightCm: 181,
      weightKg: 78,
      bloodType: 'A+',
    },
  ],
]

const informationIn = (state: State) => state.table<Information>('profile_information', first)

/** Stores the information about a simulated person, all of it public. */
export function tellInformation(
  state: State,
  userId: string,
  told: Pick<Information, 'fullName' | 'birthDate' | 'gender' | 'cityId'>,
) {
  const isPublic = { fullNamePublic: true, birthDatePublic: true, genderPublic: true, locationPublic: true }
  const rest = { revision: 1, nationalId: null, heightCm: null, weightKg: null, bloodType: null }
  informationIn(state).set(userId, { ...nothingPublic, ...isPublic, ...rest, ...told })
}

export const hasBirthDate = (state: State, userId: string): boolean =>
  (informationIn(state).get(userId)?.birthDate ?? null) !== null

/** Returns the full name even if it is not public. Only the user's coach may see it. */
export const fullNameOf = (state: State, userId: string): string | null =>
  informationIn(state).get(userId)?.fullName ?? null

/** Returns the full name if it is public, and null otherwise. */
export function publicFullNameOf(state: State, userId: string): string | null {
  const information = informationIn(state).get(userId)
  return information?.fullNamePublic ? information.fullName : null
}

/**
 * Returns the information that others may see, but never the national ID. With `canViewPrivate`, this includes what is
 * not public.
 */
export function visibleInformationOf(state: State, userId: string, canViewPrivate: boolean, now: number) {
  const information = informationIn(state).get(userId)
  if (!information) return null
  const { birthDate, gender, cityId, ...known } = information
  const place = placeOf(cityId)
  const show = <T>(isPublic: boolean, value: T) => (isPublic || canViewPrivate ? value : null)
  const years = birthDate === null ? null : Math.floor((now - Date.parse(birthDate)) / (365.25 * 86_400_000))
  return {
    fullName: show(known.fullNamePublic, known.fullName),
    age: show(known.birthDatePublic, years),
    gender: show(known.genderPublic, [null, 'male', 'female'][gender] ?? null),
    city: show(known.locationPublic, place?.cityName ?? null),
    province: show(known.locationPublic, place?.provinceName ?? null),
    country: show(known.locationPublic, place?.countryName ?? null),
    heightCm: show(known.heightPublic, known.heightCm),
    weightKg: show(known.weightPublic, known.weightKg),
    bloodType: show(known.bloodTypePublic, known.bloodType),
    canViewPrivate,
  }
}

/** The personal information of users, which is not part of the chat profile. */
export const profileInformation: Service = {
  path: '/security/api/v1',
  start(http, frame) {
    const { state, signedIn } = frame
    const stored = informationIn(state)

    const answer = (userId: string, information: Information) => {
      const { verifiedAt, version } = settledIdentityOf(frame, userId)
      return {
        id: userId,
        userId,
        isNationalIdVerified: verifiedAt !== null,
        identityVersion: version,
        ...information,
        ...placeOf(information.cityId),
      }
    }

    http.get('/UserProfile', signedIn, (c) => {
      const { userId } = c.var.session
      const information = stored.get(userId)
      return information ? c.json({ data: answer(userId, information) }) : c.body(null, 204)
    })

    http.put('/UserProfile', signedIn, (c) => {
      const { userId } = c.var.session
      const information = readBody(c, informationFields)
      const revision = stored.get(userId)?.revision ?? 0
      if ((information.revision ?? 0) !== revision) throw new Refusal('errors.conflict', 409)
      if (information.cityId !== null && !placeOf(information.cityId)) throw new Refusal('errors.validation')
      const saved = { ...information, revision: revision + 1 }
      stored.set(userId, saved)
      setNationalId(frame, userId, information.nationalId)
      return c.json(answer(userId, saved))
    })
  },
}
