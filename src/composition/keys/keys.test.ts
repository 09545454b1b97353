/*
 * Runs the real keys subsystem against local services to check how identity keys are created,
 * backed up, recovered and changed. Each `Device` has its own storage and service container, but
 * all devices of a test talk to the same services, so two of them act like a phone and a tablet of
 * one account. Tests order faults or delays first, then call the use cases and compare the value
 * or the message key that comes back. The reports and private keys seen are collected across tests
 * and compared after each one.
 */
import { NEVER } from 'rxjs'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { AccountHooks } from '@/application/account/account_hooks'
import { AccountSafeguards } from '@/application/account/account_safeguards'
import { DomainEventBus } from '@/application/events/domain_event_bus'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { BackupE2eeUseCase } from '@/application/keys/backup_e2ee_use_case'
import { ChangeE2EEKeyUseCase } from '@/application/keys/change_e2ee_key_use_case'
import { CheckIdentityStatusUseCase } from '@/application/keys/check_identity_status_use_case'
import { E2eeKeyStore } from '@/application/keys/e2ee_key_store'
import { GenerateAndRegisterIdentityUseCase } from '@/application/keys/generate_and_register_identity_use_case'
import { RecoverOrResetIdentityUseCase } from '@/application/keys/recover_or_reset_identity_use_case'
import { RegisteredKey } from '@/application/keys/registered_key'
import { Subsystems } from '@/composition/subsystem'
import { AccountContext } from '@/core/context/account_context'
import { DefaultGuard } from '@/core/errors/default_guard'
import { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import { AppHttpClient } from '@/core/network/app_http_client'
import { CryptoService } from '@/domain/keys/crypto_service'
import type { E2eKeyPair } from '@/domain/keys/e2e_key_pair'
import type { IdentityRecoveryAction } from '@/domain/keys/identity_recovery_action'
import { IdentityRepository } from '@/domain/keys/identity_repository'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { HttpClientImpl } from '@/infrastructure/http/http_client_impl'
import { argon2idJob } from '@/infrastructure/keys/crypto/argon2id_job'
import { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { UserSettingRepositoryImpl } from '@/infrastructure/settings/user_setting_repository_impl'
import { HttpEngine } from '@/platform/http/http_engine'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { SecureStorage, SecureStorageError } from '@/platform/secure_storage/secure_storage'
import { inlineWorker } from '@/platform/workers/inline_worker'
import type { FaultOrder } from '../../../local_services/frame/faults'
import { athlete, coach } from '../../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../../local_services/start_local_services'
import { TestClient } from '../../../local_services/test_client'
import { keys } from './keys'

/**
 * Has to pass the password rules, because most tests expect a backup with it to work; `12345678`
 * and `qwertyui` further down are examples that are refused.
 */
const password = 'blue horse 7'
const identityPath = '/security/api/v1/UserIdentity'
/**
 * The one storage entry that may change when a damaged key is found; the test of damaged keys
 * expects it to become `'false'`.
 */
const syncStatusKey = `user_${coach.id}_identity_sync_status`

let running: RunningLocalServices
/** A signed-in client of each account. */
const clients = new Map<string, TestClient>()
/**
 * Neither this list nor `secrets` is emptied between tests, so a report is also checked against
 * keys that turn up later.
 */
const reports: string[] = []
const secrets = new Set<string>()

beforeAll(() => {
  // Must be a `function`, because an arrow function cannot be called with `new`. The object it
  // returns takes the place of the new instance, so the Argon2id job runs inline and needs no real
  // worker.
  vi.stubGlobal('Worker', function start() {
    return inlineWorker([argon2idJob])
  })
})

beforeEach(async () => {
  // Fresh services for each test mean that no account has a key yet and versions start at 1 again.
  // The origin can be stubbed only after the start, because it comes from the running services.
  running = await startLocalServices()
  vi.stubGlobal('location', { origin: running.origin })
  for (const { id, mobile } of [coach, athlete]) {
    const client = new TestClient(running)
    await client.verify(mobile)
    clients.set(id, client)
  }
})

afterEach(async () => {
  // Closing comes first, so that a failed expectation below does not leave the services running.
  await running.close()
  // No key may get into a report, whatever went wrong.
  for (const secret of secrets) expect(reports.join()).not.toContain(secret)
})

afterAll(() => vi.unstubAllGlobals())

/** A storage that tests can fill up, and in which they can damage single values. */
class WornStorage extends MemorySecureStorage {
  isFull = false
  readonly damaged = new Set<string>()

  /**
   * A full storage throws before anything is touched, so the old values and the damage marks stay.
   * A successful write repairs exactly the entries it writes: with `a` and `b` damaged, writing
   * `a` leaves only `b` damaged.
   */
  override async writeAll(entries: Readonly<Record<string, string | null>>): Promise<void> {
    if (this.isFull) throw new SecureStorageError('no_space', 'full', null)
    for (const key of Object.keys(entries)) this.damaged.delete(key)
    return super.writeAll(entries)
  }

  /**
   * Puts the fault in the place of the damaged value and does not throw, so intact entries stay
   * readable. For keys `a` and `b` with `b` damaged, the result is the value of `a` followed by
   * the fault. The order has to match `keys`.
   */
  protected override async readValues(keys: readonly string[]) {
    const values = await super.readValues(keys)
    const fault = new SecureStorageError('unreadable', 'damaged', null)
    return keys.map((key, i) => (this.damaged.has(key) ? fault : (values[i] ?? null)))
  }
}

/** The keys subsystem on a device of its own, which may have several accounts. */
class Device {
  readonly services = new Subsystems()
  readonly storage = new WornStorage()

  /**
   * Fills the container with what the subsystem expects from outside before `register` and `start`
   * run. The order matters: the settings repository already looks up the guard, and `start` looks
   * up the account hooks.
   */
  constructor() {
    const engine = new HttpEngine()
    engine.interceptors.push({
      onRequest: async (request) => {
        // The token is chosen for each request from the current account context, not once per
        // device. This lets two accounts on one device send requests at the same time, each with
        // its own token.
        const token = clientOf(AccountContext.currentId).accessToken
        return { ...request, headers: { ...request.headers, authorization: `Bearer ${token}` } }
      },
    })
    const network = { isAvailable: true, onConnectivityChanged: NEVER }
    const events = new DomainEventBus()
    // Joins origin and error into one text, which is what the check after each test searches for
    // private keys.
    const report = (error: unknown, origin: string) => reports.push(`${origin} ${error}`)
    this.services.set(Guard, new DefaultGuard({ capture: report }))
    this.services.set(
      AppHttpClient,
      new HttpClientImpl(engine, network, { languageCode: 'fa' }, { hear: () => {} }),
    )
    this.services.set(SecureStorage, this.storage)
    const settings = new UserSettingDao(openMemoryAppDatabase())
    const repository = new UserSettingRepositoryImpl(settings, this.services.get(Guard))
    this.services.set(AccountSafeguards, new AccountSafeguards(repository))
    // The same bus serves as publisher and stream, so a key change published by `RegisteredKey`
    // can reach the `E2eeKeyStore` of this device. Other devices have their own bus and hear
    // nothing of it.
    this.services.set(DomainEventPublisher, events)
    this.services.set(DomainEventStream, events)
    this.services.set(AccountHooks, new AccountHooks())
    keys.register(this.services)
    void keys.start?.(this.services.get)
  }

  /**
   * With `mayBeReplaced` the check also notices that another device has changed the key. Without
   * it, a device that still holds the replaced key is told `ready`.
   */
  status = (mayBeReplaced = false) =>
    answerOf(this.services.get(CheckIdentityStatusUseCase).call(coach.id, { mayBeReplaced }))
  generate = (account = coach.id) =>
    answerOf(this.services.get(GenerateAndRegisterIdentityUseCase).call(account))
  backUp = (password: string) => answerOf(this.services.get(BackupE2eeUseCase).call(coach.id, { password }))
  changeKey = (password: string) =>
    answerOf(this.services.get(ChangeE2EEKeyUseCase).call(coach.id, { password }))
  /**
   * The loss counts as confirmed by default, so that tests of a reset need not say so; one test
   * passes `false` to see the reset refused.
   */
  recover = (password: string, action: IdentityRecoveryAction = 'recover', lossConfirmed = true) =>
    answerOf(
      this.services.get(RecoverOrResetIdentityUseCase).call(coach.id, { action, password, lossConfirmed }),
    )
  hasBackup = () => answerOf(this.services.get(RegisteredKey).hasBackup(coach.id))
  /**
   * Reads what the device remembers about the backup, whereas `hasBackup` asks `RegisteredKey`. It
   * is `null` as long as the device has noted nothing.
   */
  hasCachedBackup = () => answerOf(this.services.get(AccountSafeguards).hasKeyBackup(coach.id))

  async keyPair(account = coach.id): Promise<E2eKeyPair> {
    // Read through `E2eeKeyStore`, as chats do, because the keys that it keeps in memory have to be right, too.
    const result = await this.services.get(E2eeKeyStore).requireMyKeyPair(account)
    // Throws instead of returning the message key, so that a test never goes on with a text in
    // place of a key pair.
    if (!result.ok) throw new Error(result.failure.messageKey)
    // This is the only place that fills `secrets`, so the check of the reports covers just the
    // keys that a test has read through this method.
    secrets.add(result.value.privateKey)
    return result.value
  }

  privateKey = (version: number) => answerOf(this.services.get(E2eeKeyStore).myPrivateKey(coach.id, version))
}

function clientOf(account: string): TestClient {
  const client = clients.get(account)
  if (!client) throw new Error(`${account} is not signed in`)
  return client
}

/**
 * Flattens a result for short expectations. A use case without a value gives `undefined` on
 * success, so `toBeUndefined()` means that it worked. A status such as `ready` and a message key
 * are both strings, so tests compare the exact text.
 */
async function answerOf<T>(result: Promise<Result<T>>): Promise<T | string> {
  const answer = await result
  return answer.ok ? answer.value : answer.failure.messageKey
}

/**
 * Affects only the next matching request unless `times` says otherwise. With `lost` the service
 * has handled the request and only the answer is missing; with `refused` the request had no
 * effect, so it has to be sent again.
 */
const order = (method: string, path: string, answer: FaultOrder['answer'], times = 1) =>
  running.services.faults.order({ method, path: `${identityPath}/${path}`, answer, times })

/**
 * Counts what has reached the services since they started or since `received` was last cleared,
 * from all devices together.
 */
const countOf = (method: string, path: string) =>
  running.services.received.find(method, `${identityPath}/${path}`).length

/** Makes the device wait between encrypting its next backup (then `reached` resolves) and sending it. */
function holdBackup(device: Device): { reached: Promise<void>; release: () => void } {
  const crypto = device.services.get(CryptoService)
  // Bound before the spy is installed; otherwise the mock would call itself instead of the real
  // encryption.
  const encrypt = crypto.encryptPrivateKeyForBackup.bind(crypto)
  // The empty function is only a placeholder. A promise runs its executor at once, so `release` is
  // the real resolver by the time it is returned.
  let release = () => {}
  const released = new Promise<void>((resolve) => {
    release = resolve
  })
  const reached = new Promise<void>((resolve) => {
    // Holds one encryption only; later backups of the device run through without waiting.
    vi.spyOn(crypto, 'encryptPrivateKeyForBackup').mockImplementationOnce(async (...args) => {
      const backup = await encrypt(...args)
      resolve()
      await released
      return backup
    })
  })
  return { reached, release }
}

describe('the first key', () => {
  it('is created and registered only once', async () => {
    const device = new Device()
    expect(await device.status()).toBe('none')
    const keyPair = await device.generate()
    expect(keyPair).toEqual(await device.keyPair())
    expect(await device.status()).toBe('ready')
    // Forgets the requests of the first call, so that the count below shows that the second
    // `generate` is answered from the device alone.
    running.services.received.clear()
    expect(await device.generate()).toEqual(keyPair)
    expect(countOf('GET', '*') + countOf('POST', '*')).toBe(0)
  })

  it.each<FaultOrder['answer']>(['lost', 'refused'])(
    'is kept if the answer to its registration is %s',
    async (answer) => {
      const device = new Device()
      order('POST', 'Create', answer)
      // If just the answer is lost, the device can still ask for the registered key and finds its
      // own, so the first call succeeds with one `Create`. Here that question fails as well, so
      // the call ends with an error, and the next one sends the same key again: two `Create`
      // requests.
      if (answer === 'refused') order('GET', 'PublicKey/*', answer)
      const first = await device.generate()
      const keyPair = await device.keyPair()
      expect(first).toEqual(answer === 'lost' ? keyPair : 'errors.network.unanswered')
      expect(await device.generate()).toEqual(keyPair)
      expect(countOf('POST', 'Create')).toBe(answer === 'lost' ? 1 : 2)
    },
  )

  it('is not replaced if it cannot be read for a moment', async () => {
    const device = new Device()
    const keyPair = await device.generate()
    const fault = new SecureStorageError('failed', 'busy', null)
    // Only the first read fails. A device that took this for a missing key would make a new one,
    // and the second call would return a different pair.
    vi.spyOn(device.storage, 'readIntact').mockRejectedValueOnce(fault)
    expect(await device.generate()).toBe('errors.unknown_error')
    expect(await device.generate()).toEqual(keyPair)
  })

  it('is not replaced if it is damaged, but restored from its backup', async () => {
    const device = new Device()
    const keyPair = await device.generate()
    await device.backUp(password)
    const { storage } = device
    // The snapshot is taken before the damage, to show afterwards that the failed `generate` has
    // overwritten no key.
    const entries = await storage.keys('user_')
    const before = await storage.readAll(entries)
    for (const key of entries) storage.damaged.add(key)
    expect(await device.generate()).toBe('errors.crypto.key_mismatch')
    expect(await device.status()).toBe('backedUp')
    // Removing the marks makes the values underneath visible again. They must equal the snapshot
    // except for the sync status, which now tells the device that its key needs attention.
    storage.damaged.clear()
    expect(await storage.readAll(entries)).toEqual({ ...before, [syncStatusKey]: 'false' })

    for (const key of entries) storage.damaged.add(key)
    expect(await device.recover(password)).toBeUndefined()
    expect(await device.keyPair()).toEqual(keyPair)
  })

  it('does not replace the key that another device has registered', async () => {
    const [phone, tablet] = [new Device(), new Device()]
    // Both faults are meant for the tablet, so it has to generate first. It keeps a key that was
    // never registered, and the phone then registers a different one, which the tablet must
    // neither replace nor back up.
    order('POST', 'Create', 'refused')
    order('GET', 'PublicKey/*', 'refused')
    await tablet.generate()
    await phone.generate()
    expect(await tablet.generate()).toBe('errors.crypto.key_mismatch')
    expect(await tablet.backUp(password)).toBe('errors.crypto.key_mismatch')
    expect(await phone.generate()).toEqual(await phone.keyPair())
  })

  it('belongs to the account that it was created for, even if two accounts create theirs at once', async () => {
    const device = new Device()
    // The delay keeps both registrations under way together. If the account were mixed up in
    // between, the public key on the service would not match the one that the device holds for
    // that account.
    running.services.faults.order({ method: 'POST', path: `${identityPath}/Create`, delay: 100 })
    await Promise.all([device.generate(coach.id), device.generate(athlete.id)])
    for (const { id } of [coach, athlete]) {
      const { body } = await clientOf(coach.id).request('GET', `${identityPath}/PublicKey/${id}`)
      expect(body.publicKey).toBe((await device.keyPair(id)).publicKey)
    }
  })
})

describe('the key of a peer', () => {
  it('is the newest one for new messages, even after an older one was needed to decrypt an old message', async () => {
    const device = new Device()
    const client = clientOf(athlete.id)
    // Two different keys of 32 bytes each, one filled with the byte 1 and the other with 2, sent
    // in Base64. The second replaces the first and so gets version 2.
    const publicKeys = [1, 2].map((byte) => btoa(String.fromCharCode(byte).repeat(32)))
    await client.request('POST', `${identityPath}/Create`, { publicKey: publicKeys[0] })
    await client.request('PUT', `${identityPath}/ChangeKey`, { publicKey: publicKeys[1] })

    const store = device.services.get(E2eeKeyStore)
    // Version 1 is asked for first on purpose, so that it is the first one the store has seen. It
    // must not be taken for the latest.
    expect(await answerOf(store.peerPublicKeyAtVersion(coach.id, athlete.id, 1))).toBe(publicKeys[0])
    const latest = { publicKey: publicKeys[1], version: 2 }
    expect(await answerOf(store.peerLatest(coach.id, athlete.id))).toEqual(latest)
    // Clears what the store holds for the account, so the local answer below must still be version
    // 2 without help from the earlier calls.
    store.clearAccount(coach.id)
    expect(await answerOf(store.peerLatest(coach.id, athlete.id, { localOnly: true }))).toEqual(latest)
  })
})

describe('a key backup', () => {
  it('restores the key on another device, but only with its password', async () => {
    const [phone, tablet] = [new Device(), new Device()]
    await phone.generate()
    // The account has a key, but the tablet does not hold it and there is no backup, hence `lost`.
    // Once the phone has made a backup, the same check says `backedUp`.
    expect(await tablet.status()).toBe('lost')
    expect(await tablet.recover(password)).toBe('errors.identity.no_backup')
    expect(await phone.backUp('12345678')).toBe('label.backup_password_too_predictable')
    expect(await phone.hasBackup()).toBe(false)
    expect(await phone.backUp(password)).toBeUndefined()
    expect(await phone.hasBackup()).toBe(true)

    expect(await tablet.status()).toBe('backedUp')
    expect(await tablet.recover('  ')).toBe('warnings.password_required')
    expect(await tablet.recover('another one 1')).toBe('errors.crypto.key_mismatch')
    expect(await tablet.status()).toBe('backedUp')
    // Failed attempts leave no note about a backup on the tablet; only the successful recovery
    // below does.
    expect(await tablet.hasCachedBackup()).toBeNull()
    expect(await tablet.recover(password)).toBeUndefined()
    expect(await tablet.keyPair()).toEqual(await phone.keyPair())
    expect(await tablet.hasCachedBackup()).toBe(true)
  })

  // Covers both directions, because ASCII and Persian digits have to lead to the same encryption
  // key: `12` and `۱۲` count as the same password, whichever was typed first.
  it.each([
    ['blue horse 12', 'blue horse ۱۲'],
    ['blue horse ۱۲', 'blue horse 12'],
  ])('made with %s opens with %s: users cannot see which digits they type', async (set, typed) => {
    const phone = new Device()
    await phone.generate()
    await phone.backUp(set)
    expect(await new Device().recover(typed)).toBeUndefined()
  })

  it('in an old format is replaced when it is opened, and the key is restored even if that fails', async () => {
    const old = {
      publicKey: await new Device().services
        .get(CryptoService)
        .derivePublicKey('dwdtCnMYpX08FsFyUbJmRd9ML5LrwJkqwXf7pR25LCo='),
      // The first format of backups, encrypted with a key from PBKDF2.
      text: 'yv66vvrO263eyviI:0wGS8I8N7kcYj6qBr4iYbQ==:suN6bIrFpy86Oba6qQfSXSoJPIa/2i5svThlGQK/JcVd5VjiQxSzi8dlptI=',
      salt: 'AAECAwQFBgcICQoLDA0ODw==',
      password: 'رمز عبور ۱۲۳',
    }
    // Sends the old backup with a plain client, because a device would only write the current
    // format. `stored` undoes the extra Base64 layer, so that the texts can be compared directly.
    const client = clientOf(coach.id)
    await client.request('POST', `${identityPath}/Create`, { publicKey: old.publicKey })
    const backup = { encryptedPrivateKey: btoa(old.text), salt: old.salt }
    await client.request('PUT', `${identityPath}/EncryptedPrivateKey`, backup)
    const stored = async () => {
      const { body } = await client.request('GET', `${identityPath}/PrivateKey`)
      return atob(String(body.encryptedPrivateKey))
    }

    // Replacing the backup fails here, yet the recovery has to succeed and the old text must
    // remain. The next device can therefore open it again, and this time it leaves the new format
    // behind.
    order('PUT', 'EncryptedPrivateKey', 'refused', 2)
    expect(await new Device().recover(old.password)).toBeUndefined()
    expect(await stored()).toBe(old.text)
    const device = new Device()
    expect(await device.recover(old.password)).toBeUndefined()
    expect((await device.keyPair()).publicKey).toBe(old.publicKey)
    expect(await stored()).toMatch(/^v2\$argon2id\$/)
    // Opens the replaced backup with the unchanged password, which shows that the new format holds
    // the same key for the same user.
    expect(await new Device().recover(old.password)).toBeUndefined()
  })
})

describe('a new key', () => {
  it('replaces the old one, which the device keeps to decrypt old messages', async () => {
    const [phone, tablet] = [new Device(), new Device()]
    await phone.generate()
    const first = await phone.keyPair()
    await phone.backUp(password)
    await tablet.recover(password)

    expect(await phone.changeKey('green horse 8')).toBeUndefined()
    const second = await phone.keyPair()
    expect(second).toMatchObject({ version: 2 })
    expect(await phone.privateKey(1)).toBe(first.privateKey)

    // The tablet still has version 1 while the service has version 2. Only the check that allows
    // for a replacement sees this and offers the backup.
    expect([await tablet.status(), await tablet.status(true)]).toEqual(['ready', 'backedUp'])
    // The tablet still has the first key: it must not touch the backup of the second.
    expect(await tablet.backUp(password)).toBe('errors.crypto.key_mismatch')
    expect(await tablet.changeKey(password)).toBe('errors.crypto.key_mismatch')
    // If the application ends before the user has recovered the new key, the tablet still notices at its next start.
    expect(await tablet.generate()).toBe('errors.crypto.key_mismatch')
    expect(await tablet.recover('green horse 8')).toBeUndefined()
    expect([await tablet.keyPair(), await tablet.status(true)]).toEqual([second, 'ready'])
    // Recovering version 2 must not drop version 1, because older messages were encrypted for it.
    expect(await tablet.privateKey(1)).toBe(first.privateKey)
  })

  it('is not used if the service refuses it, but it is if only the answer was lost', async () => {
    const device = new Device()
    await device.generate()
    const first = await device.keyPair()
    // A 409 is a clear no, so the first key stays in use. After the lost answer the service does
    // have the new key, so the device must switch to version 2.
    order('PUT', 'ChangeKey', { status: 409, body: { code: 'security.user_identity.concurrent_change' } })
    expect(await device.changeKey(password)).toBe('errors.identity_concurrent_change')
    expect(await device.keyPair()).toEqual(first)
    order('PUT', 'ChangeKey', 'lost')
    expect(await device.changeKey(password)).toBeUndefined()
    expect(await device.keyPair()).toMatchObject({ version: 2 })
    // A new device can recover with the password given to `changeKey`, so the backup was replaced
    // along with the key.
    expect(await new Device().recover(password)).toBeUndefined()
  })

  it('is made for each change, even if the device never learned that the change before had worked', async () => {
    const device = new Device()
    await device.generate()
    const identities = device.services.get(IdentityRepository)
    const changeKey = identities.changeKey.bind(identities)
    // The faults are ordered only when the change is about to be sent, so that they do not hit
    // requests that the use case makes before.
    vi.spyOn(identities, 'changeKey').mockImplementationOnce((...args) => {
      order('PUT', 'ChangeKey', 'lost')
      order('GET', 'PublicKey/*', 'refused')
      return changeKey(...args)
    })
    expect(await device.changeKey(password)).toBe('errors.network.unanswered')
    // The backup finds out that the unanswered change had worked, which moves the device to
    // version 2. The next change must then make another key with version 3, not send the pending
    // one again.
    expect(await device.backUp(password)).toBeUndefined()
    expect(await device.keyPair()).toMatchObject({ version: 2 })
    expect(await device.changeKey('green horse 8')).toBeUndefined()
    expect(await device.keyPair()).toMatchObject({ version: 3 })
  })

  it('is stored on the device before it is sent to the service, so that a full disk never loses it', async () => {
    const device = new Device()
    await device.generate()
    await device.backUp(password)
    device.storage.isFull = true
    expect(await device.changeKey('green horse 8')).toBe('errors.storage_full')
    // No request may go out if the new key could not be stored, or the service would have a key
    // that no device holds.
    expect(countOf('PUT', 'ChangeKey')).toBe(0)

    device.storage.isFull = false
    const identities = device.services.get(IdentityRepository)
    const changeKey = identities.changeKey.bind(identities)
    vi.spyOn(identities, 'changeKey').mockImplementationOnce(async (...args) => {
      const changed = await changeKey(...args)
      // The disk fills up right after the service has accepted the key. The change still counts as
      // done, because the key was written before it was sent, and the next start finds it as
      // version 2.
      device.storage.isFull = true
      return changed
    })
    expect(await device.changeKey('green horse 8')).toBeUndefined()
    device.storage.isFull = false
    expect(await device.generate()).toMatchObject({ version: 2 })
  })

  it.each([true, false])(
    'is adopted at the next start if nobody could tell whether it was registered (old key on the device: %s)',
    async (hasKey) => {
      const [phone, tablet] = [new Device(), new Device()]
      await phone.generate()
      const device = hasKey ? phone : tablet
      // The change reaches the service but its answer is lost, and the question about the
      // registered key fails too. The device therefore reports an error, keeps the new key and
      // settles the matter with the next `generate`.
      order('PUT', 'ChangeKey', 'lost')
      order('GET', 'PublicKey/*', 'refused')
      expect(await device.recover(password, 'reset')).toBe('errors.network.unanswered')
      expect(await device.status()).toBe('ready')
      expect(await device.generate()).toMatchObject({ version: 2 })
      expect(await new Device().recover(password)).toBeUndefined()
    },
  )

  it('has the version that the service gave it, even if another device has changed the key first', async () => {
    const [phone, tablet] = [new Device(), new Device()]
    await phone.generate()
    const identities = tablet.services.get(IdentityRepository)
    const changeKey = identities.changeKey.bind(identities)
    vi.spyOn(identities, 'changeKey').mockImplementationOnce(async (...args) => {
      // The phone takes version 2 just before the request of the tablet is sent, so the tablet
      // gets version 3. Counting up from the version seen earlier would give 2.
      await phone.changeKey('green horse 8')
      // The tablet cannot ask which version its new key got, and must not guess it.
      order('GET', 'PublicKey/*', 'refused')
      return changeKey(...args)
    })
    expect(await tablet.recover(password, 'reset')).toBeUndefined()
    expect(await tablet.generate()).toMatchObject({ version: 3 })
    expect(await tablet.keyPair()).toMatchObject({ version: 3 })
  })

  it('has a higher version than all earlier ones after a reset', async () => {
    const [phone, tablet] = [new Device(), new Device()]
    await phone.generate()
    const first = await phone.keyPair()
    expect(await tablet.recover(password, 'reset', false)).toBe('errors.identity.reset_not_confirmed')
    expect(await tablet.recover('qwertyui', 'reset')).toBe('label.backup_password_well_known')
    // Covers both refused resets: neither the missing confirmation nor the weak password may lead
    // to any change on the service.
    expect(countOf('PUT', '*')).toBe(0)
    expect(await tablet.recover(password, 'reset')).toBeUndefined()
    expect(await tablet.keyPair()).toMatchObject({ version: 2 })
    // The phone holds version 1 and has never had version 2, but its reset still gets 3, one above
    // the version that the tablet registered. Its own version 1 stays readable.
    expect(await phone.recover(password, 'reset')).toBeUndefined()
    expect(await phone.keyPair()).toMatchObject({ version: 3 })
    expect(await phone.privateKey(1)).toBe(first.privateKey)
  })
})

describe('a backup that is being made while the key changes', () => {
  it('is finished before the change, if both happen on the same device', async () => {
    const device = new Device()
    await device.generate()
    // The slow upload gives the key change time to overtake the backup. If it did, the backup of
    // the old key would land last, and the new key could not be recovered with `password`.
    running.services.faults.order({ method: 'PUT', path: `${identityPath}/EncryptedPrivateKey`, delay: 600 })
    expect(await Promise.all([device.backUp('old password 1'), device.changeKey(password)])).toEqual([
      undefined,
      undefined,
    ])
    const tablet = new Device()
    expect(await tablet.recover(password)).toBeUndefined()
    expect(await tablet.keyPair()).toEqual(await device.keyPair())
  })

  it('is rejected, if another device has changed the key', async () => {
    const [phone, tablet] = [new Device(), new Device()]
    await phone.generate()
    await phone.backUp(password)
    await tablet.recover(password)
    const backup = holdBackup(tablet)
    const backingUp = tablet.backUp('old password 1')
    // Waits until the tablet has encrypted the old key, so that the phone changes the key in
    // exactly the gap before the upload.
    await backup.reached
    expect(await phone.changeKey('green horse 8')).toBeUndefined()
    backup.release()
    expect(await backingUp).toBe('errors.crypto.key_mismatch')
    // The backup that the phone made with its change must still be there, not overwritten by the
    // late one from the tablet.
    expect(await new Device().recover('green horse 8')).toBeUndefined()
  })
})
