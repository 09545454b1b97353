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

/** Converts anything that was thrown into a failure. */
export function defaultErrorMapper(error: unknown): Failure {
  if (error instanceof ValidationException) return ValidationFailure.fromCode(error.code)
  if (error instanceof UnansweredException) return new UnansweredFailure()
  if (error instanceof TransportException) return new NetworkFailure()
  if (error instanceof NetworkException) return NetworkFailure.fromCode(error.code)
  if (error instanceof AuthenticationException) return new AuthenticationFailure()
  if (error instanceof ForbiddenException) return new ForbiddenFailure()
  if (error instanceof RateLimitException) return new RateLimitFailure()
  if (error instanceof UnknownServerException) {
    const isMissing = error.statusCode === 404 || error.statusCode === 410
    return new ServerFailure(serverCodeKeys.get(error.code), undefined, isMissing)
  }
  // Code that cannot continue after a failure throws an error that has this failure as its cause.
  if (error instanceof Error && error.cause instanceof Failure) return error.cause
  return isFullDisk(error) ? new StorageFailure('errors.storage_full') : new UnknownFailure()
}

/** The database, the private files and the secure storage all use this `reason` for a full disk. */
function isFullDisk(error: unknown): boolean {
  return error instanceof Error && 'reason' in error && error.reason === 'no_space'
}
