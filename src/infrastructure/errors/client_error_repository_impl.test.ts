import { it } from 'vitest'
import { NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { fakeService } from '@/infrastructure/http/test/fake_service'
import { ClientErrorRepositoryImpl } from './client_error_repository_impl'
import { PlatformRemoteDataSource } from './platform_remote_data_source'

const { http, check } = fakeService()
const repository = new ClientErrorRepositoryImpl(new PlatformRemoteDataSource(http))

it.each([
  [200, success()],
  [503, failed(new NetworkFailure())],
  [429, failed(new NetworkFailure())],
  [400, failed(new ValidationFailure())],
  [404, failed(new ValidationFailure())],
])('returns for the status %s: %j', (status, result) =>
  check({
    call: () => repository.reportBatch([]),
    request: 'POST /platform/api/v1/ClientErrors/batch',
    anonymous: true,
    body: { items: [] },
    status,
    result,
  }),
)
