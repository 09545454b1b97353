export interface TextPart {
  readonly kind: 'words' | 'link' | 'mention'
  readonly text: string
}

const special = /(https?:\/\/\S+)|(www\.\S+)|(@[a-zA-Z0-9_]+)/gi

/** Finds the links and mentions in a text. */
export function splitMessageText(text: string): TextPart[] {
  const parts: TextPart[] = []
  let end = 0
  for (const match of text.matchAll(special)) {
    if (match.index > end) parts.push({ kind: 'words', text: text.slice(end, match.index) })
    parts.push({ kind: match[3] ? 'mention' : 'link', text: match[0] })
    end = match.index + match[0].length
  }
  if (end < text.length) parts.push({ kind: 'words', text: text.slice(end) })
  return parts
}

/** Where a link leads; one without a scheme is a secure one. */
export const addressOf = (link: string): string => (/^http/i.test(link) ? link : `https://${link}`)

const fewEmojis = /^(?:\p{RI}{2}|\p{ExtPict}(?:\p{EMod}|\uFE0F|\u200D\p{ExtPict})*){1,3}$/u

/** Whether a text is nothing but one to three emojis. */
export const isOnlyEmojis = (text: string): boolean => text.length <= 40 && fewEmojis.test(text.trim())

const rightToLeft = /[\u0590-\u08FF\uFB1D-\uFDFF\uFE70-\uFEFC]/

/** How the last line of a text runs: by its first letter, or as the page does. */
export function directionOfEnd(text: string, page: 'ltr' | 'rtl'): 'ltr' | 'rtl' {
  const letter = text.slice(text.trimEnd().lastIndexOf('\n') + 1).match(/\p{L}/u)?.[0]
  if (!letter) return page
  return rightToLeft.test(letter) ? 'rtl' : 'ltr'
}
