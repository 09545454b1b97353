/**
 * JSON as it was written, for documents that must keep to a contract to the letter: 1.0 is no whole number, and the
 * members of an object are data, in their order.
 */
export type WrittenJson =
  null | boolean | string | number | WrittenFraction | readonly WrittenJson[] | WrittenObject

export type WrittenObject = ReadonlyMap<string, WrittenJson>

/** A number with a fraction or an exponent, whatever its value. */
export class WrittenFraction {
  constructor(readonly value: number) {}
}

/** The expression always matches a text to its end or the document's, so that nothing is ever tried twice. */
const tokens = /"(?:[^"\\]+|\\.)*"?|[[\]{},:]|[^ \t\r\n"[\]{},:]+/gs

/** Throws a `SyntaxError`. It goes as deep as the document, so whoever reads a stranger's limits its nesting before. */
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
