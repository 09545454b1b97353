/**
 * A JSON value with details that `JSON.parse` loses: 1.0 differs from 1, and objects keep the order of their members.
 * For documents that have to follow a contract exactly.
 */
export type WrittenJson =
  null | boolean | string | number | WrittenFraction | readonly WrittenJson[] | WrittenObject

export type WrittenObject = ReadonlyMap<string, WrittenJson>

/** A number with a fraction or an exponent, whatever its value. */
export class WrittenFraction {
  constructor(readonly value: number) {}
}

/** Matches one token. The closing quote is optional, so that the expression never has to backtrack. */
const tokens = /"(?:[^"\\]+|\\.)*"?|[[\]{},:]|[^ \t\r\n"[\]{},:]+/gs

/**
 * Throws a `SyntaxError` for invalid JSON. The parser is recursive, so callers have to limit the nesting of documents
 * that come from outside.
 */
export function parseWrittenJson(text: string): WrittenJson {
  const found = text.matchAll(tokens)
  const next = (): string => found.next().value?.[0] ?? ''

  const readMembers = (end: string, read: (token: string) => void): void => {
    let token = next()
    if (token === end) return
    for (;;) {
      read(token)
      const separator = next()
      if (separator === end) return
      if (separator !== ',') throw new SyntaxError('Members must be separated')
      token = next()
    }
  }
  const read = (token: string): WrittenJson => {
    if (token === '[') {
      const items: WrittenJson[] = []
      readMembers(']', (item) => items.push(read(item)))
      return items
    }
    if (token === '{') {
      const members = new Map<string, WrittenJson>()
      readMembers('}', (key) => {
        if (!key.startsWith('"') || next() !== ':') throw new SyntaxError('A member must have a name')
        members.set(JSON.parse(key), read(next()))
      })
      return members
    }
    const value: string | number | boolean | null = JSON.parse(token)
    return typeof value === 'number' && /[.e]/i.test(token) ? new WrittenFraction(value) : value
  }

  const document = read(next())
  if (next() !== '') throw new SyntaxError('Nothing may follow the document')
  return document
}
