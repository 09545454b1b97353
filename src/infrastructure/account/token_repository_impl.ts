import type { Guard } from '@/core/errors/guard'
import { type AccountTokens, TokenRepository } from '@/domain/account/token_repository'
import { type SecureStorage, SecureStorageError } from '@/platform/secure_storage/secure_storage'
import { accessTokenPrefix } from './sign_in_keys'

const accessKey = (userId: string) => accessTokenPrefix + userId
const refreshKey = (userId: string) => `refresh_token_${userId}`

/**
 * Returns the ids of the accounts that have tokens on this device. An account whose sign-out was interrupted may still
 * have some.
 */
export async function signedInUserIds(storage: Pick<SecureStorage, 'keys'>): Promise<string[]> {
  const keys = await storage.keys(accessTokenPrefix)
  return keys.map((key) => key.slice(accessTokenPrefix.length))
}

export class TokenRepositoryImpl extends TokenRepository {
  constructor(
    private readonly storage: SecureStorage,
    private readonly guard: Guard,
  ) {
    super()
  }

  getUserIds(): Promise<string[]> {
    return this.guard.observe(() => signedInUserIds(this.storage), 'TokenRepository.getUserIds')
  }

  async getTokens(userId: string): Promise<AccountTokens> {
    const [access, refresh] = [accessKey(userId), refreshKey(userId)]
    try {
      const tokens = await this.guard.observe(
        () => this.storage.readAll([access, refresh]),
        'TokenRepository.getTokens',
      )
      return { accessToken: tokens[access] ?? null, refreshToken: tokens[refresh] ?? null }
    } catch (error) {
      // Tokens that can never be decrypted again are lost. The user has to sign in again.
      if (error instanceof SecureStorageError && error.reason === 'unreadable') {
        return { accessToken: null, refreshToken: null }
      }
      throw error
    }
  }

  saveTokens(userId: string, accessToken: string, refreshToken: string): Promise<void> {
    return this.guard.observe(
      () => this.storage.writeAll({ [accessKey(userId)]: accessToken, [refreshKey(userId)]: refreshToken }),
      'TokenRepository.saveTokens',
    )
  }

  deleteTokens(userId: string): Promise<void> {
    return this.guard.observe(
      () => this.storage.delete(accessKey(userId), refreshKey(userId)),
      'TokenRepository.deleteTokens',
    )
  }
}
