import { it } from 'vitest'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { IdentityRemoteDataSource } from './identity_remote_data_source'

const { http, check } = fakeService()
const identities = new IdentityRemoteDataSource(http)
const bytes = (text: string) => new TextEncoder().encode(text)
const backup = { encryptedPrivateKey: bytes('v1.backup'), salt: bytes('salt') }
const sentBackup = { encryptedPrivateKey: 'djEuYmFja3Vw', salt: 'c2FsdA==' }

it.each<ClientCase>([
  {
    call: () => identities.create('a2V5'),
    request: 'POST /security/api/v1/UserIdentity/Create',
    body: { publicKey: 'a2V5' },
  },
  {
    call: () => identities.getPrivateKey(),
    request: 'GET /security/api/v1/UserIdentity/PrivateKey',
    answer: { version: 2, ...sentBackup },
    result: { version: 2, ...backup },
  },
  {
    call: () => identities.getPrivateKey(),
    request: 'GET /security/api/v1/UserIdentity/PrivateKey',
    answer: { version: null, salt: null },
    result: { version: 1, encryptedPrivateKey: null, salt: null },
  },
  {
    call: () => identities.getPublicKey('u1'),
    request: 'GET /security/api/v1/UserIdentity/PublicKey/u1',
    answer: { publicKey: 'a2V5' },
    result: { version: 1, publicKey: bytes('key') },
  },
  {
    call: () => identities.getPublicKey('u1', 3),
    request: 'GET /security/api/v1/UserIdentity/PublicKey/u1?version=3',
    answer: { publicKey: 'a key!' },
    error: "Text doesn't contain base64",
  },
  {
    call: () => identities.updateEncryptedPrivateKey(backup),
    request: 'PUT /security/api/v1/UserIdentity/EncryptedPrivateKey',
    body: sentBackup,
  },
  {
    call: () => identities.changeKey(bytes('key'), null),
    request: 'PUT /security/api/v1/UserIdentity/ChangeKey',
    body: { publicKey: 'a2V5' },
  },
  {
    call: () => identities.changeKey(bytes('key'), backup),
    request: 'PUT /security/api/v1/UserIdentity/ChangeKey',
    body: { publicKey: 'a2V5', ...sentBackup },
  },
])('$request', check)
