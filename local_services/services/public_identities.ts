import { fields, text } from '../frame/fields.ts'
import { readQuery, type Service } from '../frame/service.ts'
import { publicFullNameOf } from './profile_information.ts'

/** Returns the full names of users, as far as these are public. */
export const publicIdentities: Service = {
  path: '/search/api',
  start(http, { accounts, state, signedIn }) {
    http.get('/search/public-identities', signedIn, (c) => {
      const { userIds } = readQuery(c, fields({ userIds: text }))
      return c.json(
        userIds.split(',').map((userId) => {
          const isDeleted = typeof accounts.find(userId)?.deletedAt === 'number'
          return { userId, isDeleted, fullName: isDeleted ? null : publicFullNameOf(state, userId) }
        }),
      )
    })

    http.get('/search/workspace-identities', signedIn, (c) => {
      const { userIds } = readQuery(c, fields({ categoryId: text, userIds: text }))
      return c.json(
        userIds.split(',').map((userId) => ({ userId, fullName: publicFullNameOf(state, userId) })),
      )
    })
  },
}
