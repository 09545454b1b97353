import { expect, it, vi } from 'vitest'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { SecureStorageError } from '@/platform/secure_storage/secure_storage'
import { BrowserDeviceInfoProvider } from './browser_device_info_provider'
import { ClientInstallationProviderImpl } from './client_installation_provider_impl'

function phone(details: { platformVersion?: string; model?: string }) {
  return {
    language: 'fa-IR',
    userAgentData: { platform: 'Android', getHighEntropyValues: async () => details },
  }
}

it('describes the device to the services', async () => {
  const device = new BrowserDeviceInfoProvider(phone({ platformVersion: '14.0.0', model: 'SM-A155F' }))
  expect(device.current).toMatchObject({ platform: 'unknown', model: 'unknown', locale: 'en' })
  await device.load()
  expect(device.current).toEqual({
    platform: 'android',
    osVersion: '14.0.0',
    model: 'SM-A155F',
    manufacturer: '',
    locale: 'fa',
    isPhysicalDevice: true,
  })
})

it.each([
  { browser: phone({}), platform: 'android', osVersion: 'unknown', model: 'Android', locale: 'fa' },
  { browser: { language: '_' }, platform: 'unknown', osVersion: 'unknown', model: 'unknown', locale: 'en' },
])('uses defaults for missing details: $platform, $locale', async ({ browser, ...device }) => {
  expect(await new BrowserDeviceInfoProvider(browser).load()).toMatchObject(device)
})

it('keeps the same installation id, and can be called again after a failure', async () => {
  const storage = new MemorySecureStorage()
  const device = new BrowserDeviceInfoProvider(phone({ model: 'x'.repeat(200), platformVersion: '14' }))
  const provider = new ClientInstallationProviderImpl(storage, device)
  vi.spyOn(storage, 'readIntact').mockRejectedValueOnce(new Error('busy'))
  await expect(provider.load()).rejects.toThrow('busy')

  const [first, same] = await Promise.all([provider.load(), provider.load()])
  expect(same).toBe(first)
  expect(first).toEqual({
    installationId: expect.stringMatching(/^[0-9a-f-]{14}4[0-9a-f-]{21}$/),
    clientApp: 'web',
    platform: 'android',
    deviceName: 'x'.repeat(160),
    osVersion: '14',
  })
  expect(await new ClientInstallationProviderImpl(storage, device).load()).toEqual(first)
})

it('creates a new installation id if the old one can never be decrypted again', async () => {
  class DamagedStorage extends MemorySecureStorage {
    protected override async readValues(keys: readonly string[]) {
      return keys.map(() => new SecureStorageError('unreadable', 'damaged', null))
    }
  }
  const provider = new ClientInstallationProviderImpl(
    new DamagedStorage(),
    new BrowserDeviceInfoProvider(phone({})),
  )
  expect((await provider.load()).installationId).toHaveLength(36)
})
