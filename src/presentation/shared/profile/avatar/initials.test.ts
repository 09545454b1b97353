import { expect, it } from 'vitest'
import { initialsOf } from './initials'

it.each([
  ['sara', 'S'],
  ['  Sara   jane Doe ', 'S\u200cJ'],
  ['نگار صالحی', 'ن\u200cص'],
  ['👩‍🚀 nova', '👩‍🚀\u200cN'],
  ['é́lan', 'É́'],
  ['', ''],
  ['   ', ''],
])('%j has the initials %j', (name, initials) => {
  expect(initialsOf(name)).toBe(initials)
})
