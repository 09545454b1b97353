/*
 * Takes files through announcement, upload, completion and download, and checks who may do what
 * and until when. Two verified clients, `owner` and `other`, are set up anew for each test. The
 * services read the time from `clock`, so a test lets time pass by adding milliseconds to it.
 */
import { afterEach, beforeEach, expect, it } from 'vitest'
import { athlete, coach } from './people/first_people.ts'
import { type RunningLocalServices, startLocalServices } from './start_local_services.ts'
import { TestClient } from './test_client.ts'

const files = '/file/api/Files'

let running: RunningLocalServices
let clock: number
let owner: TestClient
let other: TestClient

beforeEach(async () => {
  clock = Date.now()
  // The function reads the variable at each call, so later changes to `clock` reach the running
  // services.
  running = await startLocalServices({ now: () => clock })
  owner = new TestClient(running)
  other = new TestClient(running)
  await owner.verify(coach.mobile)
  await other.verify(athlete.mobile)
})
afterEach(() => running.close())

const put = (url: string, body: string, headers = {}) => fetch(url, { method: 'PUT', body, headers })

/** Announces an upload of five bytes. Returns the id of the file and the URL for its content. */
async function initiate(encryptionType?: string) {
  const { body } = await owner.request('POST', `${files}/InitiateUpload`, {
    fileName: 'a',
    ttlSeconds: 60,
    mimeType: 'text/plain',
    fileSize: 5,
    isPublic: false,
    encryptionType,
    extraMetadataJson: '{}',
  })
  const [{ uploadUrl }] = body.uploadUrls as [{ uploadUrl: string }]
  return { fileId: String(body.fileId), uploadUrl }
}

/**
 * Takes a file through all three steps; the body 'bytes' has exactly the five bytes that
 * `initiate` announces.
 */
async function upload(encryptionType?: string) {
  const { fileId, uploadUrl } = await initiate(encryptionType)
  expect((await put(uploadUrl, 'bytes')).status).toBe(200)
  expect(await owner.request('POST', `${files}/CompleteUpload`, { fileId, totalParts: 1 })).toMatchObject({
    status: 200,
  })
  return fileId
}

it('accepts an upload only at the signed URL, complete, in time and without other credentials', async () => {
  const { uploadUrl } = await initiate()
  // In order: another path than the signed one, four bytes instead of five, and two headers that
  // the upload must not carry.
  const refusals = [
    await put(uploadUrl.replace('/1?', '/2?'), 'bytes'),
    await put(uploadUrl, 'byte'),
    await put(uploadUrl, 'bytes', { authorization: 'Bearer x' }),
    await put(uploadUrl, 'bytes', { 'x-amz-server-side-encryption': 'AES256' }),
  ]
  // After 901 seconds even the correct request is refused, so the last 403 comes from time alone.
  clock += 901_000
  refusals.push(await put(uploadUrl, 'bytes'))
  expect(refusals.map(({ status }) => status)).toEqual([403, 400, 400, 400, 403])
})

it('gives a file to its owner, and to others only if it is end-to-end encrypted', async () => {
  const [plain, sealed] = [await upload(), await upload('e2ee')]
  const look = (client: TestClient, fileId: string) =>
    client.request('GET', `${files}/GetFileMetadata/${fileId}`)
  expect((await look(other, plain)).status).toBe(403)
  expect((await look(other, sealed)).status).toBe(200)
  const { body } = await look(owner, plain)
  // Both ends of a range count, from zero: positions 1 to 3 of 'bytes' are 'yte'.
  const answer = await fetch(String(body.downloadUrl), { headers: { range: 'bytes=1-3' } })
  expect([answer.status, answer.headers.get('content-range'), await answer.text()]).toEqual([
    206,
    'bytes 1-3/5',
    'yte',
  ])
  // The file was announced with a `ttlSeconds` of 60, so after 61 seconds even its owner gets 404.
  clock += 61_000
  expect((await look(owner, plain)).status).toBe(404)
})
