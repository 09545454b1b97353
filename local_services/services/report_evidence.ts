/*
 * Registers evidence files and takes their upload in three steps: the first request announces a
 * file and returns an upload URL, the second puts the bytes there, and the third completes the
 * file. All three work on the same record in the `report_evidence` table, which moves from
 * announced to arrived to complete. The first and last steps need a session, while the upload is
 * authorised by the secret in its URL.
 */
import { randomUUID } from 'node:crypto'
import { fields, oneOf, text, uuid, whole } from '../frame/fields.ts'
import { openToPages } from '../frame/file_host.ts'
import { once } from '../frame/once.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, type Service } from '../frame/service.ts'

export interface Evidence {
  readonly ownerId: string
  readonly size: number
  readonly contentType: string
  /** Part of the upload URL: whoever knows it may upload the file. */
  readonly secret: string
  hasArrived: boolean
  isComplete: boolean
}

const mostBytes = 32 * 1024 * 1024

/** The decrypted files of messages that users report. They are not stored, because nobody looks at them here. */
export const reportEvidence: Service = {
  path: '/file/api',
  start(http, { state, signedIn, fileOrigin }) {
    const files = state.table<Evidence>('report_evidence')

    http.post('/v1/report-evidence', signedIn, (c) => {
      const request = readBody(
        c,
        fields({
          submissionKey: uuid,
          messageType: oneOf('Voice', 'Image', 'Video'),
          contentType: text,
          size: whole,
        }),
      )
      // Exactly 32 MiB (33,554,432 bytes) still passes; an empty file does not.
      if (request.size < 1 || request.size > mostBytes) throw new Refusal('file.size')
      const { userId } = c.var.session
      const fileId = once({ state, userId, key: `evidence ${request.submissionKey}`, request }, () => {
        const id = randomUUID()
        const { size, contentType } = request
        files.set(id, {
          ownerId: userId,
          size,
          contentType,
          secret: randomUUID(),
          hasArrived: false,
          isComplete: false,
        })
        return id
      })
      // `once` hands back only the id, so the record is read from the table again, with its
      // present flags. A completed file gets no upload URL any more.
      const file = files.get(fileId)
      const uploadUrl = `${fileOrigin(c)}/file/api/report-evidence/${fileId}/${file?.secret}`
      return c.json(file?.isComplete ? { fileId } : { fileId, uploadUrl })
    })

    http.use('/report-evidence/*', openToPages)
    http.put('/report-evidence/:fileId/:secret', (c) => {
      const { fileId, secret } = c.req.param()
      const file = files.get(fileId)
      // An unknown id leaves `file` undefined, which equals no secret, so it gets the same 403 as
      // a wrong secret.
      if (file?.secret !== secret) throw new Refusal('AccessDenied', 403)
      const content = c.get('bytes')
      if (content.length !== file.size) throw new Refusal('IncompleteBody')
      if (c.req.header('content-type') !== file.contentType) throw new Refusal('InvalidContentType')
      if (c.req.header('x-amz-server-side-encryption') !== 'AES256') throw new Refusal('InvalidEncryption')
      file.hasArrived = true
      return c.body(null, 200)
    })

    http.post('/v1/report-evidence/:fileId/complete', signedIn, (c) => {
      const { fileId } = c.req.param()
      const file = files.get(fileId)
      // Somebody else's file and an unknown id are answered alike. The order matters: only the
      // owner learns that an upload is incomplete.
      if (file?.ownerId !== c.var.session.userId) throw new Refusal('errors.not_found', 404)
      if (!file.hasArrived) throw new Refusal('file.upload.incomplete', 409)
      file.isComplete = true
      return c.json({ fileId })
    })
  },
}
