// Readers that validate what clients send. They are strict on purpose: a field that is missing, misspelt or of another
// type must fail here, because it would also fail on the real services.

export class FieldError extends Error {}

export type Reader<T> = (value: unknown, name: string) => T

type Shape = Record<string, Reader<unknown>>
type Read<S extends Shape> = { [Key in keyof S]: ReturnType<S[Key]> }

function check<T>(wanted: string, accepts: (value: unknown) => value is T): Reader<T> {
  return (value, name) => {
    if (accepts(value)) return value
    throw new FieldError(`${name} must be ${wanted}, not ${JSON.stringify(value) ?? 'absent'}`)
  }
}

export const text = check('a text', (value) => typeof value === 'string')
export const truth = check('true or false', (value) => typeof value === 'boolean')
export const number = check('a number', (value) => typeof value === 'number')
export const whole = check('a whole number', (value): value is number => Number.isInteger(value))
export const nothing = check('null', (value) => value === null)
export const object = check(
  'an object',
  (value): value is Record<string, unknown> =>
    typeof value === 'object' && value !== null && !Array.isArray(value),
)

const within = (wanted: string, least: number, most: number, isWhole: boolean) =>
  check(
    `${wanted} from ${least} to ${most}`,
    (value): value is number =>
      typeof value === 'number' && value >= least && value <= most && (!isWhole || Number.isInteger(value)),
  )

const largest = 2_147_483_647

export const wholeOf = (least: number, most = largest) => within('a whole number', least, most, true)
export const numberOf = (least: number, most = largest) => within('a number', least, most, false)

/** A text of `least` to `most` characters. */
export const textOf = (least: number, most: number) =>
  check(
    `a text of ${least} to ${most} characters`,
    (value): value is string => typeof value === 'string' && value.length >= least && value.length <= most,
  )

export const matching = (pattern: RegExp) =>
  check(`like ${pattern}`, (value): value is string => typeof value === 'string' && pattern.test(value))

export const uuid = matching(/^[0-9a-f]{8}-[0-9a-f]{4}-[1-8][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)

/** A day such as 2026-03-21. */
export const day = check(
  'a day such as 2026-03-21',
  (value): value is string =>
    typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value) && !Number.isNaN(Date.parse(value)),
)

/** A moment such as 2026-03-21T08:30:00.000Z. */
export const moment = check(
  'a moment in UTC',
  (value): value is string =>
    typeof value === 'string' && /^\d{4}-\d\d-\d\dT.*Z$/.test(value) && !Number.isNaN(Date.parse(value)),
)

/** Reads a whole number that is written as text, as in paths and queries. */
export const digits: Reader<number> = (value, name) => Number(matching(/^\d+$/)(value, name))

export const oneOf = <const T extends string | number | boolean>(...values: T[]) =>
  check(`one of ${values.join(', ')}`, (value): value is T => values.some((one) => one === value))

/** May be left out, but not null. */
export const optional =
  <T>(reader: Reader<T>): Reader<T | undefined> =>
  (value, name) =>
    value === undefined ? undefined : reader(value, name)

/** May be null, but not left out. */
export const nullable =
  <T>(reader: Reader<T>): Reader<T | null> =>
  (value, name) =>
    value === null ? null : reader(value, name)

export const list =
  <T>(reader: Reader<T>, limit = Number.POSITIVE_INFINITY): Reader<T[]> =>
  (value, name) => {
    if (!Array.isArray(value)) throw new FieldError(`${name} must be a list`)
    if (value.length > limit) throw new FieldError(`${name} holds more than ${limit} entries`)
    return value.map((entry, index) => reader(entry, `${name}[${index}]`))
  }

/** An object with these fields and no others. */
export const fields =
  <S extends Shape>(shape: S): Reader<Read<S>> =>
  (value, name) => {
    const given = object(value, name)
    const unknown = Object.keys(given).filter((key) => !(key in shape))
    if (unknown.length > 0) throw new FieldError(`${name} has unknown fields: ${unknown.join(', ')}`)
    const read = Object.entries(shape).map(([key, reader]) => [key, reader(given[key], `${name}.${key}`)])
    return Object.fromEntries(read)
  }

/** An object that has one of the given shapes. Its field with the name `field` says which. */
export function variants<S extends Shape>(field: string, shapes: S): Reader<ReturnType<S[keyof S]>>
export function variants(field: string, shapes: Shape): Reader<unknown> {
  return (value, name) => {
    const variant = object(value, name)[field]
    const reader = typeof variant === 'string' ? shapes[variant] : undefined
    if (!reader) throw new FieldError(`${name}.${field} must be one of ${Object.keys(shapes).join(', ')}`)
    return reader(value, name)
  }
}
