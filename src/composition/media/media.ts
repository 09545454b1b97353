import { distinctUntilChanged, map } from 'rxjs'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { FileAccessTokenResolver } from '@/application/media/file_transfer/file_access_token_resolver'
import { FileTransferService } from '@/application/media/file_transfer/file_transfer_service'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { MediaEncryptionService } from '@/application/media/media_encryption_service'
import { MediaOperationGuard } from '@/application/media/media_operation_guard'
import { MediaPipelineReporter } from '@/application/media/media_pipeline_reporter'
import { MediaPreparation } from '@/application/media/media_preparation'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { FileRepository } from '@/domain/media/file_repository'
import { FileRemoteDataSource } from '@/infrastructure/media/file_remote_data_source'
import { MediaFileOpener } from '@/infrastructure/media/media_file_opener'
import { FileUrls } from '@/platform/files/file_urls'
import { PrivateFiles } from '@/platform/files/private_files'
import { MediaServer } from '@/platform/served_media/media_server'
import { MediaPlayer } from '@/presentation/shared/media/media_player'

/** Uploads, downloads, opens and plays files, and prepares media for sending. */
export const media: Subsystem = {
  register(services) {
    services.addClass(FileRemoteDataSource, AppHttpClient)
    services.add(FileRepository, (get) => {
      const client = get(FileRemoteDataSource)
      // `download` is not guarded: its errors are thrown to the caller who reads the data.
      return {
        ...guarded('FileRepository', client, get(Guard)),
        download: (url, options) => client.download(url, options),
      }
    })
    services.addClass(FileAccessTokenResolver)
    services.addClass(FileTransferService, FileRepository, PrivateFiles, FileAccessTokenResolver, Guard)
    services.add(FileUrls, (get) => {
      const opener = new MediaFileOpener(get(PrivateFiles), get(MediaEncryptionService), get(MediaServer))
      const urls = new FileUrls(opener)
      get(MediaPipelineReporter).discardedFiles.subscribe((path) => urls.discard(path))
      return urls
    })
    services.add(MediaPlayer, (get) => {
      const player = new MediaPlayer(get(FileUrls))
      get(MediaPipelineReporter).discardedFiles.subscribe(player.discard)
      const accountIds = get(AuthStateManager).currentUserStream.pipe(map((user) => user?.userId))
      accountIds.pipe(distinctUntilChanged()).subscribe(player.stop)
      return player
    })
    services.add(
      MediaPreparation,
      (get) =>
        new MediaPreparation(
          get(PrivateFiles),
          () => get(ImageProcessingService),
          () => get(VideoProcessingService),
        ),
    )
    services.addClass(MediaOperationGuard)
    services.addClass(MediaPipelineReporter)
  },
}
