/*
 * Checks the error mapper with a table: each row holds a thrown value and the text of the failure
 * that it should become. The text names both the class of the failure and its message key, so one
 * comparison covers both.
 */
import { expect, it } from 'vitest'
import {
  AuthenticationException,
  ForbiddenException,
  NetworkException,
  RateLimitException,
  UnknownServerException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import { TransportException } from '@/core/exceptions/transport_exception'
import { DatabaseError } from '@/platform/database/database_error'
import { defaultErrorMapper } from './default_error_mapper'
import { StorageFailure } from './failure'

/**
 * The status is 500, neither 404 nor 410, so these rows do not take the path for missing things.
 * Only the code varies.
 */
const serverError = (code: string) =>
  new UnknownServerException(code, { statusCode: 500, request: 'GET /chats', serverMessage: null })

// Pairs of rows show a known code and its fallback: request_cancelled has its own key, while
// who_knows ends at errors.network. The code 'constructor' is a name that plain objects inherit,
// so a careless lookup would find a function there instead of nothing. For DatabaseError the
// reason decides: no_space means a full disk, constraint stays unknown.
it.each<[thrown: unknown, failure: string]>([
  [new ValidationException('chat.username.taken'), 'ValidationFailure: errors.user_name_taken'],
  [new ValidationException('workout.movement.duplicate'), 'ValidationFailure: workout.movement.duplicate'],
  [new ValidationException('errors.too_many_attempts'), 'ValidationFailure: errors.too_many_attempts'],
  [new ValidationException('errors.without_text'), 'ValidationFailure: errors.validation'],
  [
    new ValidationException('notifications.errors.invalid_device'),
    'ValidationFailure: notifications.errors.invalid_device',
  ],
  [new ValidationException('profile.bad'), 'ValidationFailure: errors.validation'],
  [new ValidationException('constructor'), 'ValidationFailure: errors.validation'],
  [new NetworkException('request_cancelled'), 'NetworkFailure: errors.network.cancelled'],
  [new NetworkException('who_knows'), 'NetworkFailure: errors.network'],
  [TransportException.notConnected('me'), 'NetworkFailure: errors.network'],
  [new AuthenticationException(), 'AuthenticationFailure: errors.authentication'],
  [new ForbiddenException(), 'ForbiddenFailure: errors.forbidden'],
  [new RateLimitException(), 'RateLimitFailure: errors.rate_limit'],
  [serverError('security.user_identity.not_found'), 'ServerFailure: errors.identity_not_found'],
  [serverError('server_error'), 'ServerFailure: errors.server'],
  [new DatabaseError('no_space', 'full'), 'StorageFailure: errors.storage_full'],
  [
    new Error('not signed in', { cause: new StorageFailure('errors.storage_full') }),
    'StorageFailure: errors.storage_full',
  ],
  [new DatabaseError('constraint', 'twice'), 'UnknownFailure: errors.unknown_error'],
  [new TypeError('x is not a function'), 'UnknownFailure: errors.unknown_error'],
  ['a thrown text', 'UnknownFailure: errors.unknown_error'],
])('maps %s to %s', (thrown, failure) => {
  expect(String(defaultErrorMapper(thrown))).toBe(failure)
})
