import { expect, it } from 'vitest'
import { addressOf, isOnlyEmojis, splitMessageText } from './split_message_text'

it.each([
  ['just words', 'just words'],
  ['see https://a.example/x?y=1, now', 'see |link:https://a.example/x?y=1,| now'],
  ['WWW.a.example', 'link:WWW.a.example'],
  ['سلام @sara_1، خوبی؟', 'سلام |mention:@sara_1|، خوبی؟'],
  ['write to info@example.com or a@sara', 'write to info@example.com or a|mention:@sara'],
  ['(see https://a.example/b_(c)).', '(see |link:https://a.example/b_(c)|).'],
])('finds links and mentions in "%s"', (text, parts) => {
  const found = splitMessageText(text).map(({ kind, text }) => (kind === 'words' ? text : `${kind}:${text}`))
  expect(found.join('|')).toBe(parts)
})

it('adds https:// to a link without a scheme', () => {
  expect([addressOf('www.a.example'), addressOf('HTTP://a.example')]).toEqual([
    'https://www.a.example',
    'HTTP://a.example',
  ])
})

it.each([
  ['👍', true],
  ['👩🏽‍🚀 ', true],
  ['🇮🇷❤️', true],
  ['👍👍👍👍', false],
  ['👍 ok', false],
  ['12', false],
  ['', false],
])('tells whether "%s" is only a few emojis: %s', (text, isEmoji) => expect(isOnlyEmojis(text)).toBe(isEmoji))
