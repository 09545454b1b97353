import { encodeBase64 } from '@/core/json/base64'
import { boolean, integer, list, mapOf, object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { PushRegistration, PushRegistry, PushRevocation } from '@/domain/notifications/push_registration'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

const storageKey = 'push_registry_v1'

interface AccountEntry {
  version: string
  secret: string
  generation: number
  /** False once the registration is among the `revocations`. */
  active: boolean
  /** The sign-in for which the registration was made, if it was known. */
  loginId?: string
  /** The fingerprint of the registration that the service has accepted last. */
  confirmed?: string
}

interface Registry {
  revision: number
  accounts: Record<string, AccountEntry>
  revocations: PushRevocation[]
  installationId?: string
  installationSecret?: string
  /** The push identifier of the last registration. */
  fid?: string
}

const readEntry = object<AccountEntry>((field) => ({
  version: field('version', text),
  secret: field('secret', text),
  generation: field('generation', integer),
  active: field('active', boolean),
  loginId: field('loginId', text, null) ?? undefined,
  confirmed: field('confirmed', text, null) ?? undefined,
}))

const readRevocation = object<PushRevocation>((field) => ({
  account: field('account', text),
  installationId: field('installationId', text),
  version: field('version', text),
  secret: field('secret', text),
}))

const readRegistry = object<Registry>((field) => ({
  revision: field('revision', integer),
  accounts: field('accounts', mapOf(readEntry)),
  revocations: field('revocations', list(readRevocation)),
  installationId: field('installationId', text, null) ?? undefined,
  installationSecret: field('installationSecret', text, null) ?? undefined,
  fid: field('fid', text, null) ?? undefined,
}))

/** Kept in the secure storage, because registrations can be revoked with its secrets. */
export class PushRegistrationStore implements PushRegistry {
  private readonly turns = new AsyncMutex()

  constructor(private readonly storage: SecureStorage) {}

  registration(
    accountId: string,
    pushIdentifier: string,
    sessionId: string | null,
  ): Promise<PushRegistration> {
    return this.update((registry) => {
      registry.installationId ??= crypto.randomUUID()
      registry.installationSecret ??= createSecret()
      if (registry.fid !== pushIdentifier) {
        registry.fid = pushIdentifier
        registry.revision++
      }
      const known = registry.accounts[accountId]
      const isOfThisSignIn = sessionId === null || known?.loginId === sessionId
      const entry =
        known?.active && isOfThisSignIn
          ? known
          : {
              version: crypto.randomUUID(),
              secret: createSecret(),
              generation: (known?.generation ?? 0) + 1,
              active: true,
              loginId: sessionId ?? undefined,
            }
      registry.accounts[accountId] = entry
      return {
        installationId: registry.installationId,
        installationSecret: registry.installationSecret,
        pushIdentifier,
        identifierType: 'Fid',
        platform: 'Android',
        appVersion: '1.0.0',
        revision: registry.revision,
        registrationVersion: entry.version,
        generation: entry.generation,
        revocationSecret: entry.secret,
      }
    })
  }

  needsRegistration(accountId: string, registration: PushRegistration): Promise<boolean> {
    return this.update(({ accounts }) => accounts[accountId]?.confirmed !== fingerprintOf(registration))
  }

  confirmed(accountId: string, registration: PushRegistration): Promise<void> {
    return this.update((registry) => {
      const entry = registry.accounts[accountId]
      const { registrationVersion: version, revision } = registration
      if (!entry?.active || entry.version !== version) return
      // If the push identifier has changed meanwhile, the device has to be registered again.
      if (revision === registry.revision) entry.confirmed = fingerprintOf(registration)
      // The service has replaced all earlier registrations of the account with this one, so they need no revocation.
      registry.revocations = registry.revocations.filter(
        (revocation) => revocation.account !== accountId || revocation.version === version,
      )
    })
  }

  keepOnly(accountIds: readonly string[]): Promise<void> {
    return this.update((registry) => {
      const { installationId, accounts, revocations } = registry
      for (const [account, entry] of Object.entries(accounts)) {
        if (!installationId || !entry.active || accountIds.includes(account)) continue
        const { version, secret } = entry
        revocations.push({ account, installationId, version, secret })
        entry.active = false
      }
    })
  }

  pending(): Promise<PushRevocation[]> {
    return this.update(({ revocations }) => revocations)
  }

  complete(version: string): Promise<void> {
    return this.update((registry) => {
      registry.revocations = registry.revocations.filter((revocation) => revocation.version !== version)
    })
  }

  /** Runs changes one after another, each on the registry as it is stored then. */
  private update<T>(change: (registry: Registry) => T): Promise<T> {
    return this.turns.synchronized(async () => {
      // An unreadable registry is replaced by a new one. Otherwise there would never be push messages again.
      const { [storageKey]: stored } = await this.storage.readIntact([storageKey])
      const known = stored === null ? null : parseJson(stored, orNull(readRegistry))
      const registry = known ?? { revision: 0, accounts: {}, revocations: [] }
      const before = JSON.stringify(registry)
      const answer = change(registry)
      const after = JSON.stringify(registry)
      if (after !== before) await this.storage.write(storageKey, after)
      return answer
    })
  }
}

/** Returns a text that changes with everything that the service has to know, and contains no secret. */
function fingerprintOf(registration: PushRegistration): string {
  const { installationSecret: _, revocationSecret: __, ...open } = registration
  return JSON.stringify(open)
}

/** Returns 32 random bytes as base64, with the alphabet for URLs. */
function createSecret(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(32))
  return encodeBase64(bytes).replaceAll('+', '-').replaceAll('/', '_')
}
