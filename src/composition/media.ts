import { FileAccessTokenResolver } from '@/application/services/file_transfer/file_access_token_resolver'
import { FileTransferService } from '@/application/services/file_transfer/file_transfer_service'
import { MediaOperationGuard } from '@/application/services/media/media_operation_guard'
import { MediaPipelineReporter } from '@/application/services/media/media_pipeline_reporter'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { FileRepository } from '@/domain/repositories/file_repository'
import { FileRemoteDataSource } from '@/infrastructure/data_sources/remote/file_remote_data_source'
import { FileRepositoryImpl } from '@/infrastructure/repositories/file_repository_impl'
import { PrivateFiles } from '@/platform/files/private_files'
import type { Subsystem } from './subsystem'

/** Files: sealed, sent, fetched and opened. */
export const media: Subsystem = {
  register(services) {
    services.addClass(FileRemoteDataSource, AppHttpClient)
    services.add(FileRepository, (get) => new FileRepositoryImpl(get(FileRemoteDataSource), get(Guard)))
    services.addClass(FileAccessTokenResolver)
    services.addClass(FileTransferService, FileRepository, PrivateFiles, FileAccessTokenResolver, Guard)
    services.addClass(MediaOperationGuard)
    services.addClass(MediaPipelineReporter)
  },
}
