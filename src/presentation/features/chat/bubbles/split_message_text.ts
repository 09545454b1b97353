export interface TextPart {
  readonly kind: 'words' | 'link' | 'mention'
  readonly text: string
}

/** Also matches e-mail addresses, so that no part of them is taken for a mention. */
const special =
  /(?<mail>(?<![\w.+-])[\w.+-]+@[\w-]+(?:\.[\w-]+)+)|(?<link>https?:\/\/\S+|www\.\S+)|@[a-zA-Z0-9_]+/gi
const brackets = ['()', '[]', '{}', '«»']

/** Finds the links and mentions in a text. */
export function splitMessageText(text: string): TextPart[] {
  const parts: TextPart[] = []
  let end = 0
  for (const { 0: found, index, groups } of text.matchAll(special)) {
    if (groups?.mail) continue
    if (index > end) parts.push({ kind: 'words', text: text.slice(end, index) })
    const part = groups?.link ? found.slice(0, findForeignBracket(found)) : found
    parts.push({ kind: groups?.link ? 'link' : 'mention', text: part })
    end = index + part.length
  }
  if (end < text.length) parts.push({ kind: 'words', text: text.slice(end) })
  return parts
}

/**
 * Returns the index of a closing bracket that is not opened in the link, as in "www.a.example)". If there is none,
 * returns the link's length.
 */
function findForeignBracket(link: string): number {
  const open: string[] = []
  for (let index = 0; index < link.length; index++) {
    const sign = link.charAt(index)
    const pair = brackets.find((each) => each.includes(sign))
    if (pair?.[0] === sign) open.push(pair)
    else if (pair && open.pop() !== pair) return index
  }
  return link.length
}

/** Returns the address that a link opens. Without a scheme it gets `https`. */
export const addressOf = (link: string): string => (/^http/i.test(link) ? link : `https://${link}`)

const fewEmojis = /^(?:\p{RI}{2}|\p{ExtPict}(?:\p{EMod}|\uFE0F|\u200D\p{ExtPict})*){1,3}$/u

/** Whether a text is nothing but one to three emojis. */
export const isOnlyEmojis = (text: string): boolean => text.length <= 40 && fewEmojis.test(text.trim())
