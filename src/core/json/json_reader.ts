import { FormatException } from '@/core/exceptions/format_exception'
import { decodeBase64 } from './base64'

/**
 * Checks and converts a decoded JSON value from outside the application. Throws a `FormatException` for an invalid
 * value. Its message usually contains the `name` of the member, but never the value itself, which may be private.
 */
export type JsonReader<T> = (value: unknown, name?: string) => T

export type JsonRecord = Readonly<Record<string, unknown>>

/** Reads one member of an object. The fallback replaces a member that is missing or null. */
export interface JsonField {
  <T>(key: string, read: JsonReader<T>): T
  <T, F>(key: string, read: JsonReader<T>, fallback: F): T | F
}

/** Any JSON object, unchanged. */
export const record: JsonReader<JsonRecord> = (value, name) =>
  isRecord(value) ? value : refuse(name, 'valid JSON object')

/**
 * Reads an object member by member. `json` is the object itself, for the rare member whose mere presence has a meaning.
 */
export function object<T>(build: (field: JsonField, json: JsonRecord) => T): JsonReader<T> {
  return objectBy((json, key) => json[key], build)
}

/**
 * Like `object`, for services that write both "Id" and "id". A nested map whose keys are data has to be read with
 * `mapOf`, which takes keys as they are.
 */
export function objectInEitherCase<T>(build: (field: JsonField, json: JsonRecord) => T): JsonReader<T> {
  return objectBy((json, key) => json[key] ?? json[key.charAt(0).toUpperCase() + key.slice(1)], build)
}

function objectBy<T>(
  find: (json: JsonRecord, key: string) => unknown,
  build: (field: JsonField, json: JsonRecord) => T,
): JsonReader<T> {
  return (value, name) => {
    const json = record(value, name)
    function field<R>(key: string, read: JsonReader<R>): R
    function field<R, F>(key: string, read: JsonReader<R>, fallback: F): R | F
    function field<R, F>(key: string, read: JsonReader<R>, fallback?: F): R | F | undefined {
      const member = find(json, key)
      const isMissing = member === undefined || member === null
      return isMissing && fallback !== undefined ? fallback : read(member, key)
    }
    return build(field, json)
  }
}

export function list<T>(read: JsonReader<T>): JsonReader<T[]> {
  return (value, name) => {
    if (!Array.isArray(value)) return refuse(name, 'valid JSON array')
    return value.map((item) => read(item, name))
  }
}

/** Reads a list without its invalid items, so that one damaged record does not hide all others. */
export function readable<T>(read: JsonReader<T>): JsonReader<T[]> {
  return (value, name) =>
    list(orNull((item, itemName) => ({ item: read(item, itemName) })))(value, name).flatMap((found) =>
      found ? [found.item] : [],
    )
}

/**
 * Reads the objects of a list and skips other values. Returns an empty list for a value that is no list. Throws if one
 * of the objects is invalid, because the list would mean something else without it.
 */
export function looseList<T>(read: JsonReader<T>): JsonReader<T[]> {
  return (value, name) => (Array.isArray(value) ? value.filter(isRecord).map((item) => read(item, name)) : [])
}

/** Reads a list that is the answer itself, or else the first of the given members that contains a list. */
export function envelopedList<T>(read: JsonReader<T[]>, ...keys: string[]): JsonReader<T[]> {
  return (value, name) => {
    const json = isRecord(value) ? value : {}
    return read(Array.isArray(value) ? value : keys.map((key) => json[key]).find(Array.isArray), name)
  }
}

/** An object whose keys are data, such as texts by language. */
export function mapOf<T>(read: JsonReader<T>): JsonReader<Record<string, T>> {
  return (value, name) =>
    Object.fromEntries(Object.entries(record(value, name)).map(([key, member]) => [key, read(member, name)]))
}

/** Reads an object that is in one of the given members, or else is the answer itself. */
export function enveloped<T>(read: JsonReader<T>, ...keys: string[]): JsonReader<T> {
  return (value, name) => {
    const json = record(value, name)
    return read(keys.map((key) => json[key]).find(isRecord) ?? json, name)
  }
}

/** Returns null instead of throwing, for values that the application can do without. */
export function orNull<T>(read: JsonReader<T>): JsonReader<T | null> {
  return (value, name) => {
    try {
      return read(value, name)
    } catch (error) {
      if (error instanceof FormatException) return null
      throw error
    }
  }
}

export const text: JsonReader<string> = (value, name) =>
  typeof value === 'string' ? value : refuse(name, 'a text')

/**
 * Converts a value of any type to a text, for services that send an identifier sometimes as a text, sometimes as a
 * number.
 */
export const anyText: JsonReader<string> = (value, name) => {
  if (value === undefined || value === null) return refuse(name, 'a value')
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

/** A text without the white space around it; null if nothing is left. */
export const filledText: JsonReader<string | null> = (value, name) => anyText(value, name).trim() || null

export const number: JsonReader<number> = (value, name) =>
  typeof value === 'number' ? value : refuse(name, 'a number')

/** A number without its fraction. */
export const integer: JsonReader<number> = (value, name) => Math.trunc(number(value, name))

/** A number, or a text that holds one. */
export const anyNumber: JsonReader<number> = (value, name) =>
  typeof value === 'string' && /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i.test(value)
    ? Number(value)
    : number(value, name)

/** A number without its fraction, or a text that holds a whole number. */
export const anyInteger: JsonReader<number> = (value, name) =>
  typeof value === 'string' && /^\s*[+-]?\d+\s*$/.test(value) ? Number(value) : integer(value, name)

export const boolean: JsonReader<boolean> = (value, name) =>
  typeof value === 'boolean' ? value : refuse(name, 'true or false')

/** True only for `true`. False for everything else, even if the value is missing. */
export const isTrue: JsonReader<boolean> = (value) => value === true

/** Bytes in base64. */
export const bytes: JsonReader<Uint8Array<ArrayBuffer>> = (value, name) => decodeBase64(text(value, name))

/** A moment in ISO 8601; without a zone it is local time. */
export const dateTime: JsonReader<Date> = (value, name) => {
  const [, day, time] =
    (typeof value === 'string' && /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d.*))?$/.exec(value)) || []
  const date = new Date(`${day}T${time ?? '00:00'}`)
  return Number.isNaN(date.getTime()) ? refuse(name, 'a date') : date
}

/** Decodes and reads a JSON text. Invalid JSON is read as `undefined`, which most readers refuse. */
export function parseJson<T>(json: string, read: JsonReader<T>, name?: string): T {
  let value: unknown
  try {
    value = JSON.parse(json)
  } catch {
    // Not thrown again, because the error of `JSON.parse` would quote the text.
  }
  return read(value, name)
}

function isRecord(value: unknown): value is JsonRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

function refuse(name = 'Value', expected: string): never {
  throw new FormatException(`${name} doesn't contain ${expected}`)
}
