import { randomBytes } from 'node:crypto'
import { fields, nullable, oneOf, text } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { type Frame, readBody, type Service } from '../frame/service.ts'
import type { State } from '../frame/state.ts'
import type { StoredFile } from './stored_file.ts'

interface Access {
  fileIds: string[]
  userId: string
  expiresAt: number
}

const seconds = 300
const tokensIn = (state: State) => state.table<Access>('file_access_tokens')

/** Anybody may open public and end-to-end encrypted files. Others are for their owners, and for users with a token. */
export function canOpen(
  state: State,
  { id, ownerId, isPublic, encryptionType }: StoredFile,
  userId: string,
  token: string | undefined,
  now: number,
): boolean {
  if (isPublic || ownerId === userId || encryptionType === 'e2ee') return true
  const access = tokensIn(state).get(token ?? '')
  return access?.fileIds.includes(id) === true && access.userId === userId && access.expiresAt > now
}

/** Returns a token with which this user may open these files for some minutes. */
export function grantAccess({ state, now }: Pick<Frame, 'state' | 'now'>, userId: string, fileIds: string[]) {
  const accessToken = randomBytes(24).toString('base64url')
  tokensIn(state).set(accessToken, { fileIds, userId, expiresAt: now() + seconds * 1000 })
  return { accessToken, expiresIn: seconds }
}

/** Gives a user access to the file of a message. */
export const fileAccessTokens: Service = {
  path: '/chat/api',
  start(http, frame) {
    const { state, signedIn } = frame
    const files = state.table<StoredFile>('files')

    http.post('/files/access-token', signedIn, (c) => {
      const { request } = readBody(
        c,
        fields({
          source_type: oneOf('privateMessageFile'),
          request: fields({ senderId: text, messageId: text, fileId: nullable(text) }),
        }),
      )
      const file = files.get(request.fileId ?? '')
      if (!file || file.ownerId !== request.senderId) throw new Refusal('errors.not_found', 404)
      return c.json(grantAccess(frame, c.var.session.userId, [file.id]))
    })
  },
}
