import { hashText } from '@/core/formats/hash_text'

const topFrames = 5

/**
 * Returns the same text for repetitions of an error, even if they differ in numbers, addresses and quoted values. An
 * error with another class, message or call stack gets another text; only the five innermost calls count.
 */
export function fingerprintError(exceptionType: string, message: string, stackTrace: string): string {
  const type = exceptionType.replace(/\W/g, '') || 'Unknown'
  const frames = stackTrace
    .split('\n')
    .filter((line) => line.trim() !== '')
    .slice(0, topFrames)
    .map(normalize)
  const hash = hashText([type, normalize(message), frames.join(';')].join('|'))
  return `${type}-${hash}`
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
