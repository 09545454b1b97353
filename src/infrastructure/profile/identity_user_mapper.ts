import { decodeBase64, encodeBase64 } from '@/core/json/base64'
import type { IdentityPrivateKey } from '@/domain/keys/identity_private_key'
import type { GetPrivateKeyResponseDto } from '@/infrastructure/keys/get_private_key_response_dto'
import type { KeyBackupDto } from '@/infrastructure/keys/identity_remote_data_source'

/** Returns null if the service lacks the key or the salt. */
export function toIdentityPrivateKey({
  encryptedPrivateKey,
  salt,
}: GetPrivateKeyResponseDto): IdentityPrivateKey | null {
  if (!encryptedPrivateKey || !salt) return null
  return { encryptedPrivateKey: new TextDecoder().decode(encryptedPrivateKey), salt: encodeBase64(salt) }
}

/** The service expects the bytes of the key's text, although the encrypted parts of this text are base64 already. */
export function toKeyBackupDto({ encryptedPrivateKey, salt }: IdentityPrivateKey): KeyBackupDto {
  return { encryptedPrivateKey: new TextEncoder().encode(encryptedPrivateKey), salt: decodeBase64(salt) }
}
