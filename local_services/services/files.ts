/*
 * Takes files in parts, keeps a record of each and streams them back. `InitiateUpload` creates the
 * record and hands out signed addresses, the client puts the parts there, and `CompleteUpload`
 * checks that all have arrived before it gives out a download address. Later downloads start at
 * `GetFileMetadata`, which checks the user's access and signs a new address. The routes for parts
 * and contents know no session and rely on the signature alone. Records are in the `files` table,
 * contents in `bytes` under the file id and the part number, counted from 1.
 */
import { createHash, createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import type { Context } from 'hono'
import { fields, nullable, optional, text, truth, whole } from '../frame/fields.ts'
import { openToPages } from '../frame/file_host.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../frame/service.ts'
import { drawFile } from '../people/movement_pictures.ts'
import { canOpen } from './file_access_tokens.ts'
import { deleteFile, fileIdAt, partSize, partsOf, type StoredFile, storeFile } from './stored_file.ts'

/**
 * The most addresses in one answer. For 20 parts, a client gets 1 to 8 first, then asks
 * `GetUploadUrls` for those from 9 and from 17.
 */
const addressesAtOnce = 8
const addressSeconds = 900

/** Stores everybody's files. Their contents are uploaded and downloaded at signed URLs, as with an object store. */
export const files: Service = {
  path: '/file/api',
  start(http, frame) {
    const { bytes, state, signedIn, fileOrigin, now } = frame
    const files = state.table<StoredFile>('files')
    // Takes the value of the table's first entry, once at the start. Addresses that were signed
    // with another key are refused.
    const [[, key] = ['', '']] = state.table('file_address_key', [['key', randomBytes(32).toString('hex')]])

    // Covers the path and the expiry time, so neither can be changed in an address. `addressOf`
    // needs the full path, including the service's own, because `checkAddress` signs the path of
    // the request.
    const sign = (path: string, expires: number) =>
      createHmac('sha256', key).update(`${path} ${expires}`).digest('hex')

    const addressOf = (c: Context, path: string) => {
      const expires = now() + addressSeconds * 1000
      return `${fileOrigin(c)}${path}?expires=${expires}&signature=${sign(path, expires)}`
    }

    const checkAddress = (c: Context) => {
      const { expires, signature } = readQuery(c, fields({ expires: text, signature: text }))
      const right = Buffer.from(sign(c.req.path, Number(expires)))
      const given = Buffer.from(signature)
      // `timingSafeEqual` throws if the lengths differ, so they are compared first.
      const isGood = right.length === given.length && timingSafeEqual(right, given)
      if (!isGood || Number(expires) < now()) throw new Refusal('AccessDenied', 403)
      // The signed URL is the permission. Object stores refuse requests that have a second one.
      if (c.req.header('authorization')) throw new Refusal('InvalidArgument')
    }

    // An expired file counts as missing, though its record may still be there. Null means that it
    // doesn't expire.
    const find = (id: string | undefined): StoredFile => {
      const file = files.get(id ?? '')
      if (!file || (file.expiresAt !== null && file.expiresAt < now())) {
        throw new Refusal('errors.not_found', 404)
      }
      return file
    }

    // Finds a file that the user owns. The session is compared only if one is given; null and
    // undefined skip that check.
    const ownUpload = (userId: string, fileId: string | undefined, sessionId?: string | null): StoredFile => {
      const file = find(fileId)
      if (file.ownerId !== userId) throw new Refusal('errors.forbidden', 403)
      if (sessionId != null && sessionId !== file.sessionId) throw new Refusal('errors.not_found', 404)
      return file
    }

    // Stops at the last part: with 10 parts, `first` 9 and `count` 5, the least of 5, 8 and 2
    // gives addresses for 9 and 10. A start beyond the last part gives an empty list.
    const addresses = (c: Context, file: StoredFile, first: number, count: number) =>
      Array.from({ length: Math.min(count, addressesAtOnce, partsOf(file) - first + 1) }, (_, index) => ({
        partNumber: first + index,
        uploadUrl: addressOf(c, `/file/api/parts/${file.id}/${first + index}`),
        expiresAt: new Date(now() + addressSeconds * 1000).toISOString(),
      }))

    // Object keys that are whole numbers come in ascending order, so the result doesn't depend on
    // the order in which the parts arrived.
    const eTagOf = ({ parts }: StoredFile) =>
      createHash('md5').update(Object.values(parts).join()).digest('hex')

    // Hono runs handlers in the order of their registration, so these two have to stand before the
    // routes that they apply to.
    http.use('/parts/*', openToPages)
    http.use('/contents/*', openToPages)

    http.post('/Files/InitiateUpload', signedIn, (c) => {
      const { ttlSeconds, encryptionType, extraMetadataJson, fileSize, ...given } = readBody(
        c,
        fields({
          fileName: text,
          ttlSeconds: nullable(whole),
          mimeType: text,
          fileSize: whole,
          isPublic: truth,
          encryptionType: optional(text),
          extraMetadataJson: text,
        }),
      )
      // A size of zero would also make `GetUploadStatus` divide by zero.
      if (fileSize < 1) throw new Refusal('file.empty')
      // `extraMetadataJson` was taken out above, so it doesn't get into the record. No part has
      // arrived yet, and `completedAt` stays null until `CompleteUpload`.
      const file: StoredFile = {
        ...given,
        id: fileIdAt(now()),
        ownerId: c.var.session.userId,
        size: fileSize,
        encryptionType: encryptionType ?? null,
        sessionId: randomUUID(),
        createdAt: now(),
        expiresAt: ttlSeconds === null ? null : now() + ttlSeconds * 1000,
        parts: {},
        completedAt: null,
      }
      files.set(file.id, file)
      return c.json({
        fileId: file.id,
        uploadSessionId: file.sessionId,
        filePath: `${file.ownerId}/${file.id}`,
        uploadType: partsOf(file) === 1 ? 'single' : 'multipart',
        chunkSize: partSize,
        totalParts: partsOf(file),
        uploadUrls: addresses(c, file, 1, partsOf(file)),
      })
    })

    http.post('/Files/GetUploadUrls', signedIn, (c) => {
      const { fileId, uploadSessionId, urlCount, startFromPart } = readBody(
        c,
        fields({ fileId: text, uploadSessionId: nullable(text), urlCount: whole, startFromPart: whole }),
      )
      const file = ownUpload(c.var.session.userId, fileId, uploadSessionId)
      return c.json(addresses(c, file, startFromPart, urlCount))
    })

    http.put('/parts/:fileId/:part', (c) => {
      checkAddress(c)
      const file = find(c.req.param('fileId'))
      const part = Number(c.req.param('part'))
      // Each part but the last has to be full. If a file is 10 bytes longer than two parts, part 3
      // must have exactly 10 bytes; for part 4 the length is negative, which no content matches.
      const length = Math.min(partSize, file.size - partSize * (part - 1))
      const content = c.get('bytes')
      if (content.length !== length) throw new Refusal('IncompleteBody')
      const isProtected = file.encryptionType?.toLowerCase() === 'aes256'
      const asked = c.req.header('x-amz-server-side-encryption')
      // The header has to be `AES256` for files with that encryption, and must not be for others.
      if (isProtected !== (asked === 'AES256')) throw new Refusal('InvalidEncryption')
      // The content is written before the part is recorded, so a failed write doesn't count as
      // uploaded. A part that is sent again replaces the earlier one.
      bytes.write(`${file.id}.${part}`, content)
      file.parts[part] = createHash('md5').update(content).digest('hex')
      return c.body(null, 200)
    })

    http.get('/Files/GetUploadStatus/:fileId', signedIn, (c) => {
      const { uploadSessionId } = readQuery(c, fields({ uploadSessionId: optional(text) }))
      const file = ownUpload(c.var.session.userId, c.req.param('fileId'), uploadSessionId)
      const completedParts = Object.keys(file.parts).map(Number)
      // Counts each part as full and limits the sum to the file's size, since the last part may be
      // shorter.
      const uploadedBytes = Math.min(file.size, completedParts.length * partSize)
      return c.json({
        fileId: file.id,
        status: file.completedAt === null ? 'uploading' : 'Completed',
        totalParts: partsOf(file),
        uploadedParts: completedParts.length,
        uploadedBytes,
        totalBytes: file.size,
        chunkSize: partSize,
        progressPercentage: (100 * uploadedBytes) / file.size,
        completedParts,
      })
    })

    http.post('/Files/CompleteUpload', signedIn, (c) => {
      const { fileId, uploadSessionId, totalParts } = readBody(
        c,
        fields({ fileId: text, uploadSessionId: optional(text), totalParts: whole }),
      )
      const file = ownUpload(c.var.session.userId, fileId, uploadSessionId)
      const isWhole = totalParts === partsOf(file) && Object.keys(file.parts).length === totalParts
      if (!isWhole) throw new Refusal('file.upload.incomplete', 409)
      // Keeps the first time if the request is repeated; the download address is signed anew.
      file.completedAt ??= now()
      return c.json({
        fileId,
        downloadUrl: addressOf(c, `/file/api/contents/${fileId}`),
        eTag: eTagOf(file),
        completedAt: new Date(file.completedAt).toISOString(),
      })
    })

    http.delete('/Files/AbortUpload/:fileId/:sessionId', signedIn, (c) => {
      const { fileId, sessionId } = c.req.param()
      const file = ownUpload(c.var.session.userId, fileId, sessionId)
      // Only an unfinished upload can be aborted. `DeleteFile` takes finished ones as well.
      if (file.completedAt !== null) throw new Refusal('file.upload.completed', 409)
      deleteFile(frame, file.id)
      return c.body(null, 204)
    })

    http.delete('/Files/DeleteFile/:fileId', signedIn, (c) => {
      deleteFile(frame, ownUpload(c.var.session.userId, c.req.param('fileId')).id)
      return c.body(null, 204)
    })

    http.get('/Files/GetFileMetadata/:fileId', signedIn, async (c) => {
      const fileId = c.req.param('fileId')
      // Pictures are drawn when their metadata is first asked for, and stored before `find` looks
      // for them. If nothing can be drawn for the id, `find` refuses it. An expired file still has
      // a record, so it is not drawn again.
      const drawn = files.has(fileId) ? undefined : await drawFile(fileId)
      if (drawn) storeFile(frame, { ...drawn, id: fileId, ownerId: '', encryptionType: 'AES256' })
      const file = find(fileId)
      if (file.completedAt === null) throw new Refusal('errors.not_found', 404)
      // This is where access is decided. The address in the answer then opens the contents for 900
      // seconds without asking for the user.
      if (!canOpen(state, file, c.var.session.userId, c.req.header('file_access_token'), now())) {
        throw new Refusal('errors.forbidden', 403)
      }
      return c.json({
        fileId: file.id,
        fileName: file.fileName,
        size: file.size,
        mimeType: file.mimeType,
        ownerId: file.ownerId,
        isPublic: file.isPublic,
        encryptionType: file.encryptionType,
        eTag: eTagOf(file),
        createdAt: new Date(file.createdAt).toISOString(),
        updatedAt: null,
        downloadUrl: addressOf(c, `/file/api/contents/${file.id}`),
        fileSizeFormatted: `${file.size} B`,
      })
    })

    http.get('/contents/:fileId', (c) => {
      checkAddress(c)
      const file = find(c.req.param('fileId'))
      // Reads `bytes=100-199` and `bytes=100-`. Other forms, such as `bytes=-500` or several
      // ranges, don't match, and the whole file is sent with status 200.
      const range = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('range') ?? '')
      const start = Number(range?.[1] ?? 0)
      // `end` is exclusive, while the header's last byte is inclusive: `bytes=100-199` gives 100
      // and 200, so 100 bytes. An end beyond the file is cut to its size.
      const end = Math.min(file.size, range?.[2] ? Number(range[2]) + 1 : file.size)
      if (start >= end) return c.body(null, 416, { 'content-range': `bytes */${file.size}` })
      let at = start
      // Reads at most one part per pull, so a large file is never in memory as a whole. A range
      // from 10 bytes before the end of part 1 to 20 bytes into part 2 takes two pulls, of 10 and
      // 20 bytes. `at` carries the position between them, and the stream closes when it reaches
      // `end`.
      const content = new ReadableStream<Uint8Array>({
        pull(controller) {
          const part = Math.floor(at / partSize)
          const until = Math.min(end, (part + 1) * partSize)
          controller.enqueue(
            bytes.read(`${file.id}.${part + 1}`, at - part * partSize, until - part * partSize),
          )
          at = until
          if (at === end) controller.close()
        },
      })
      return c.body(content, range ? 206 : 200, {
        'accept-ranges': 'bytes',
        'content-length': String(end - start),
        'content-type': file.mimeType,
        // Keeps the scripts of an uploaded web page from running in the application's origin.
        'content-security-policy': 'sandbox',
        'x-content-type-options': 'nosniff',
        ...(range && { 'content-range': `bytes ${start}-${end - 1}/${file.size}` }),
      })
    })
  },
}
