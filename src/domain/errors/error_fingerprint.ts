const topFrames = 5

/**
 * The same text for repetitions of one fault, which may differ in numbers, addresses and quoted values; another
 * one for another fault or place.
 */
export function fingerprintError(exceptionType: string, message: string, stackTrace: string): string {
  const type = exceptionType.replace(/\W/g, '') || 'Unknown'
  const frames = stackTrace
    .split('\n')
    .filter((line) => line.trim() !== '')
    .slice(0, topFrames)
    .map(normalize)
  const hash = fnv1a([type, normalize(message), frames.join(';')].join('|'))
  return `${type}-${hash.toString(16).padStart(8, '0')}`
}

function normalize(text: string): string {
  return text
    .replace(/0x[0-9a-f]+/gi, '#')
    .replace(/["'][^"']*["']/g, '#')
    .replace(/\d+/g, '#')
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase()
}

/** The 32-bit hash of that name, over UTF-16 code units. */
function fnv1a(text: string): number {
  let hash = 2166136261
  for (let index = 0; index < text.length; index++) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 16777619)
  }
  return hash >>> 0
}
