import type { Guard } from '@/core/errors/guard'
import { type AccountTokens, TokenRepository } from '@/domain/repositories/token_repository'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

const accessKey = (userId: string) => `access_token_${userId}`
const refreshKey = (userId: string) => `refresh_token_${userId}`

export class TokenRepositoryImpl extends TokenRepository {
  constructor(
    private readonly storage: SecureStorage,
    private readonly guard: Guard,
  ) {
    super()
  }

  getTokens(userId: string): Promise<AccountTokens> {
    return this.guard.observe(async () => {
      const [access, refresh] = [accessKey(userId), refreshKey(userId)]
      const tokens = await this.storage.readAll([access, refresh])
      return { accessToken: tokens[access] ?? null, refreshToken: tokens[refresh] ?? null }
    }, 'TokenRepository.getTokens')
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
