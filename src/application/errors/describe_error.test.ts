import { expect, it } from 'vitest'
import { NetworkException } from '@/core/exceptions/server_exception'
import { describeError } from './describe_error'

it('separates the class, the message and the stack trace of an error', () => {
  const { exceptionType, message, stackTrace } = describeError(new NetworkException('no_internet'))
  expect([exceptionType, message]).toEqual(['NetworkException', 'NetworkException: no_internet'])
  expect(stackTrace).toMatch(/^at .*describe_error\.test/)
  expect(describeError('a thrown text')).toEqual({
    exceptionType: 'string',
    message: 'a thrown text',
    stackTrace: '',
  })
})

it('leaves out the message of a parser, which quotes the text that was read', () => {
  try {
    JSON.parse('secret\n at home')
  } catch (error) {
    expect(JSON.stringify(describeError(error))).not.toMatch(/secret|home/)
  }
  expect.assertions(1)
})

it('cuts long messages', () => {
  expect(describeError(new Error('x'.repeat(2500))).message).toBe(`Error: ${'x'.repeat(1993)}…`)
})
