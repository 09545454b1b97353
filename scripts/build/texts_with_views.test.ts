/*
 * Checks that `keysNamedIn` finds keys that are written out and those of which the code has only
 * the beginning.
 */
import { expect, it } from 'vitest'
import { keysNamedIn } from './texts_with_views'

/**
 * `label.add` also begins `label.add_photo`, so the first case shows that a complete key doesn't
 * count as a beginning.
 */
const keys = [
  'label.add',
  'label.add_photo',
  'help.value.Spam',
  'help.value.Other',
  'help.title',
  'errors.server',
]

it.each([
  ['translate.get("label.add")', ['label.add']],
  ["[`label.add_photo`, 'errors.server']", ['label.add_photo', 'errors.server']],
  [`translate.getByName(\`help.value.\${value}\`)`, ['help.value.Spam', 'help.value.Other']],
  ['const family = "help"; family.title; errors.server', []],
  ['say("help.value", kind)', ['help.value.Spam', 'help.value.Other']],
])('finds that %s needs %o', (code, needed) => {
  expect(keysNamedIn(code, keys)).toEqual(needed)
})
