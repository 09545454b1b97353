import type { Language } from '@/core/texts/language'

const units = [
  { unit: 'hour', seconds: 3600 },
  { unit: 'minute', seconds: 60 },
  { unit: 'second', seconds: 1 },
] as const

/** Formats a timer in the largest unit that fits into it: "30s", "5m", "24h", "۳۰ ثانیه". */
export function describeLifetime(seconds: number, language: Language): string {
  const { unit, seconds: size } = units.find((each) => seconds >= each.seconds) ?? {
    unit: 'second',
    seconds: 1,
  }
  return Math.floor(seconds / size).toLocaleString(language, {
    style: 'unit',
    unit,
    unitDisplay: language === 'fa' ? 'short' : 'narrow',
  })
}
