import { AccountContext } from '@/core/context/account_context'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { userFilePath } from '@/domain/media/file_path'
import type { DownloadMessageFileUseCase } from './download_message_file_use_case'
import type { MessageFileServices } from './message_file_services'

const mostBytes = 32 * 1024 * 1024

/** The decrypted file of a reported message, for those who read the report. Call `clear` when the report is sent. */
export class ReportMedia {
  constructor(
    readonly mimeType: string,
    readonly bytes: Uint8Array<ArrayBuffer>,
  ) {}

  clear(): void {
    this.bytes.fill(0)
  }
}

export class PrepareReportMediaUseCase {
  constructor(
    private readonly services: MessageFileServices,
    private readonly download: Pick<DownloadMessageFileUseCase, 'call'>,
  ) {}

  /** Returns null if there is no file that a report can contain, or if `isCurrent` has turned false. */
  call(message: PrivateMessage, isCurrent: () => boolean): Promise<ReportMedia | null> {
    return AccountContext.run(message.userAccountId, async () => {
      const media = isCurrent() ? await this.read(message, isCurrent) : null
      if (media && isCurrent() && media.bytes.length > 0 && media.bytes.length <= mostBytes) return media
      media?.clear()
      return null
    })
  }

  private async read(message: PrivateMessage, isCurrent: () => boolean): Promise<ReportMedia | null> {
    const description = await this.services.descriptions.read(message)
    if (!description.ok || message.id === null) return null
    const { type, originalUniqueName, size, mimeType, fileKey } = description.value
    const path = userFilePath(message.senderId, type, originalUniqueName)
    if (path === null || size < 1 || size > mostBytes) return null
    const isSealed = message.payload.encryptionType === 'e2ee'
    if (isSealed && !fileKey) return null
    if (!(await this.services.files.exists(path))) {
      // The file of a message that expires is not downloaded again for a report.
      if (message.expiresAt || !isCurrent()) return null
      const { id } = message
      const downloaded = await this.services.operations.run(id, (signal) => this.download.call(id, signal))
      if (!downloaded.ok || !isCurrent() || !(await this.services.files.exists(path))) return null
    }
    if ((await this.services.files.size(path)) > mostBytes) return null
    const bytes =
      isSealed && fileKey
        ? await this.services.encryption.decryptToMemory(path, fileKey)
        : await this.services.files.read(path)
    // Players know this audio format as `audio/mp4`.
    return new ReportMedia(mimeType === 'audio/x-m4a' ? 'audio/mp4' : mimeType, bytes)
  }
}
