import { decodeBase64, encodeBase64 } from '@/core/json/base64'
import type { IdentityPrivateKey } from '@/domain/keys/identity_private_key'
import type { GetPrivateKeyResponseDto } from '@/infrastructure/keys/get_private_key_response_dto'
import type { KeyBackupDto } from '@/infrastructure/keys/identity_remote_data_source'

/** Null when the service lacks one of its two halves. */
export function toIdentityPrivateKey({
  encryptedPrivateKey,
  salt,
}: GetPrivateKeyResponseDto): IdentityPrivateKey | null {
  if (!encryptedPrivateKey || !salt) return null
  return { encryptedPrivateKey: new TextDecoder().decode(encryptedPrivateKey), salt: encodeBase64(salt) }
}

/** The text of the backup travels as bytes, though it is base64 already. */
export function toKeyBackupDto({ encryptedPrivateKey, salt }: IdentityPrivateKey): KeyBackupDto {
  return { encryptedPrivateKey: new TextEncoder().encode(encryptedPrivateKey), salt: decodeBase64(salt) }
}
