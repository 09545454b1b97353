import type { Frame } from '../frame/service.ts'
import { tellInformation } from '../services/profile_information.ts'
import { introduce } from '../services/profiles.ts'
import { extendMembership, roles } from '../services/workspace/memberships.ts'
import { nameOf } from './crowd.ts'
import { sports } from './sports.ts'

const many = 80
/** The positions of the women's names among the given names of the crowd. */
const women = new Set([0, 2, 4, 6, 8, 10, 12, 14, 16, 18])
const headlines = ['تمرین با برنامه', 'هر روز یک قدم', 'قدرت، نفس، آرامش', null]

/** Adds people for the search, some of them coaches. Does nothing if they have been added already. */
export function strangersIn({ state, accounts, now }: Frame): void {
  const known = state.table<boolean>('strangers')
  if (known.size > 0) return
  for (let index = 0; index < many; index++) {
    const id = `5e7a0000-0000-4000-8000-0000000${String(10_000 + index)}`
    const name = nameOf(index)
    known.set(id, true)
    accounts.create(`+98935${String(1_000_000 + index)}`, id)
    introduce(state, id, { name, userName: null, bio: headlines[index % 4] ?? null }, now())
    tellInformation(state, id, {
      fullName: null,
      birthDate: `${1970 + ((index * 11) % 37)}-04-01T00:00:00.000Z`,
      gender: women.has(index % 20) ? 2 : 1,
      cityId: `c1p${(index % 3) + 1}t1`,
    })
    const sport = sports[Math.floor(index / 8) % sports.length]
    const role = index % 3 === 0 ? roles.mentor : roles.member
    if (sport) extendMembership({ state, now }, id, { sportId: sport.id, role, months: 12 })
  }
}
