import { expect, it } from 'vitest'
import { registrationWebsite } from './registration_website'

it.each(['https://host.example', 'https://host.example/', 'https://host.example:8443'])(
  'accepts %s',
  (address) => {
    expect(registrationWebsite(address).protocol).toBe('https:')
  },
)

it.each([
  ['https://host.example/fa', 'must be the public HTTPS website origin'],
  ['https://host.example?', 'must be the public HTTPS website origin'],
  ['https://host.example/#top', 'must be the public HTTPS website origin'],
  ['https://me@host.example', 'must be the public HTTPS website origin'],
  ['http://host.example', 'must be the public HTTPS website origin'],
  ['mailto:', 'must be the public HTTPS website origin'],
  ['host.example', 'Invalid TAVORA_WEBSITE_URL'],
  ['', 'Invalid TAVORA_WEBSITE_URL'],
])('refuses "%s"', (address, message) => {
  expect(() => registrationWebsite(address)).toThrow(message)
})
