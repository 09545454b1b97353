import {
  AuthenticationException,
  ForbiddenException,
  NetworkException,
  RateLimitException,
  UnansweredException,
  UnknownServerException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import { TransportException } from '@/core/exceptions/transport_exception'
import { serverCodeKeys } from './code_keys'
import {
  AuthenticationFailure,
  Failure,
  ForbiddenFailure,
  NetworkFailure,
  RateLimitFailure,
  ServerFailure,
  StorageFailure,
  UnansweredFailure,
  UnknownFailure,
  ValidationFailure,
} from './failure'

/** The failure that stands for anything thrown. */
export function defaultErrorMapper(error: unknown): Failure {
  if (error instanceof ValidationException) return ValidationFailure.fromCode(error.code)
  if (error instanceof UnansweredException) return new UnansweredFailure()
  if (error instanceof TransportException) return new NetworkFailure()
  if (error instanceof NetworkException) return NetworkFailure.fromCode(error.code)
  if (error instanceof AuthenticationException) return new AuthenticationFailure()
  if (error instanceof ForbiddenException) return new ForbiddenFailure()
  if (error instanceof RateLimitException) return new RateLimitFailure()
  if (error instanceof UnknownServerException) return new ServerFailure(serverCodeKeys.get(error.code))
  // Whoever cannot go on after a failure has thrown it on.
  if (error instanceof Error && error.cause instanceof Failure) return error.cause
  return isFullDisk(error) ? new StorageFailure('errors.storage_full') : new UnknownFailure()
}

/** So say the database, the private files and the secure storage alike. */
function isFullDisk(error: unknown): boolean {
  return error instanceof Error && 'reason' in error && error.reason === 'no_space'
}
