import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { BaseUrlConfigs } from './base_url_configs'
import { chatService } from './service_addresses'

beforeEach(() => void vi.stubGlobal('location', { origin: 'https://app.example' }))
afterEach(() => {
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})

describe('BaseUrlConfigs', () => {
  it('resolves a path on the application’s own origin', () => {
    expect(BaseUrlConfigs.chatServiceBaseAddress).toBe('https://app.example/chat/api/')
    expect(BaseUrlConfigs.webSocketBaseAddress).toBe('wss://app.example/chat')
  })

  it.each([
    ['TAVORA_WALLET_BASE_URL', 'https://host/wallet/'],
    ['TAVORA_WALLET_BASE_URL', 'http://localhost:5173/wallet/'],
    ['TAVORA_WALLET_BASE_URL', 'http://[::1]/wallet/'],
    ['TAVORA_WEBSOCKET_BASE_URL', 'wss://host/chat'],
    ['TAVORA_WEBSOCKET_BASE_URL', 'ws://127.0.0.1:4000/chat'],
  ])('accepts %s %s', (key, address) => {
    vi.stubEnv(key, address)
    expect(BaseUrlConfigs.chatServiceBaseAddress).toBe('https://app.example/chat/api/')
  })

  // A single invalid address makes every read fail, so that a wrong build is noticed at once, and not at the first
  // payment.
  it.each([
    ['TAVORA_WALLET_BASE_URL', 'https://host/wallet'],
    ['TAVORA_WALLET_BASE_URL', 'http://host/wallet/'],
    ['TAVORA_WALLET_BASE_URL', 'http://localhost.evil.example/'],
    ['TAVORA_WALLET_BASE_URL', 'https://user@host/wallet/'],
    ['TAVORA_WALLET_BASE_URL', 'https://host/wallet/?x=/'],
    ['TAVORA_WALLET_BASE_URL', 'wallet/'],
    ['TAVORA_WALLET_BASE_URL', ''],
    ['TAVORA_WEBSOCKET_BASE_URL', 'https://host/chat'],
  ])('refuses %s "%s"', (key, address) => {
    vi.stubEnv(key, address)
    expect(() => BaseUrlConfigs.chatServiceBaseAddress).toThrow(`${key} must be an absolute `)
  })

  it('says which address is missing', () => {
    vi.stubEnv('TAVORA_CHAT_BASE_URL', '  ')
    expect(() => BaseUrlConfigs.chatServiceBaseAddress).toThrow('TAVORA_CHAT_BASE_URL must be supplied')
  })
})

describe('service addresses', () => {
  it.each([
    ['0b9c8f1e-5a51-4c29-9d0f-3a5a3f1f9a11', '0b9c8f1e-5a51-4c29-9d0f-3a5a3f1f9a11'],
    ['../../wallet', '..%2F..%2Fwallet'],
    ['%2e%2e', '%252e%252e'],
    ['a?b#c\\d', 'a%3Fb%23c%5Cd'],
    ['سارا', '%D8%B3%D8%A7%D8%B1%D8%A7'],
  ])('encode %s as a single segment', (value, segment) => {
    expect(chatService`users/${value}/state`.href).toBe(`https://app.example/chat/api/users/${segment}/state`)
  })

  it.each(['', '.', '..'])('refuse "%s"', (value) => {
    expect(() => chatService`users/${value}/state`).toThrow(RangeError)
  })
})
