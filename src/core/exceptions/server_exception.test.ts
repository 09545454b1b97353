import { expect, it } from 'vitest'
import { DegradedOperationError } from '@/core/errors/degraded_operation_error'
import { UnknownServerException, ValidationException } from './server_exception'

// Error reports contain these texts, and repeated errors are recognised by them.
it.each<[Error, text: string]>([
  [
    new UnknownServerException('server_error', {
      statusCode: 502,
      request: 'GET /chats',
      serverMessage: null,
    }),
    'UnknownServerException: server_error — HTTP 502 GET /chats',
  ],
  [
    new UnknownServerException('', { statusCode: null, request: 'GET /chats', serverMessage: 'Busy' }),
    'UnknownServerException: GET /chats — Busy',
  ],
  [new ValidationException(''), 'ValidationException'],
  [
    new DegradedOperationError('decrypt', 'StateError: bad'),
    'DegradedOperationError(decrypt): StateError: bad',
  ],
  [
    new DegradedOperationError('decrypt', 'StateError: bad', 3),
    'DegradedOperationError(decrypt) ×3: StateError: bad',
  ],
])('has the text %s', (error, text) => {
  expect(String(error)).toBe(text)
})
