import { bytes, integer, object } from '@/core/json/json_reader'

export interface GetPrivateKeyResponseDto {
  version: number
  /** The text of the key backup. If it or the salt is null, there is no backup. */
  encryptedPrivateKey: Uint8Array | null
  salt: Uint8Array | null
}

export const readGetPrivateKeyResponse = object<GetPrivateKeyResponseDto>((field) => ({
  version: field('version', integer, 1),
  encryptedPrivateKey: field('encryptedPrivateKey', bytes, null),
  salt: field('salt', bytes, null),
}))
