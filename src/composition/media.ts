import { MediaEncryptionService } from '@/application/abstractions/media_encryption_service'
import { FileAccessTokenResolver } from '@/application/services/file_transfer/file_access_token_resolver'
import { FileTransferService } from '@/application/services/file_transfer/file_transfer_service'
import { MediaOperationGuard } from '@/application/services/media/media_operation_guard'
import { MediaPipelineReporter } from '@/application/services/media/media_pipeline_reporter'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { VideoPlaybackSourceResolver } from '@/domain/ports/video_playback_source_resolver'
import { FileRepository } from '@/domain/repositories/file_repository'
import { VideoPlaybackSourceResolverImpl } from '@/infrastructure/adapters/media/video_playback_source_resolver_impl'
import { FileRemoteDataSource } from '@/infrastructure/data_sources/remote/file_remote_data_source'
import { FileUrls } from '@/platform/files/file_urls'
import { PrivateFiles } from '@/platform/files/private_files'
import { MediaServer } from '@/platform/served_media/media_server'
import type { Subsystem } from './subsystem'

/** Files: sealed, sent, fetched and opened. */
export const media: Subsystem = {
  register(services) {
    services.addClass(FileRemoteDataSource, AppHttpClient)
    services.add(FileRepository, (get) => {
      const client = get(FileRemoteDataSource)
      // A download tells its listener what goes wrong.
      return {
        ...guarded('FileRepository', client, get(Guard)),
        download: (url, options) => client.download(url, options),
      }
    })
    services.addClass(FileAccessTokenResolver)
    services.addClass(FileTransferService, FileRepository, PrivateFiles, FileAccessTokenResolver, Guard)
    services.add(
      VideoPlaybackSourceResolver,
      (get) =>
        new VideoPlaybackSourceResolverImpl(get(PrivateFiles), get(MediaEncryptionService), get(MediaServer)),
    )
    services.addClass(FileUrls, PrivateFiles)
    services.addClass(MediaOperationGuard)
    services.addClass(MediaPipelineReporter)
  },
}
