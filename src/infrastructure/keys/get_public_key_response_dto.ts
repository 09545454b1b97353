import { bytes, integer, object } from '@/core/json/json_reader'

export interface GetPublicKeyResponseDto {
  publicKey: Uint8Array
  version: number
}

export const readGetPublicKeyResponse = object<GetPublicKeyResponseDto>((field) => ({
  publicKey: field('publicKey', bytes),
  version: field('version', integer, 1),
}))
