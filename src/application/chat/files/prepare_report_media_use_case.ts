import { AccountContext } from '@/core/context/account_context'
import { mayPass } from '@/core/errors/failure'
import { type Result, success } from '@/core/errors/result'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { userFilePath } from '@/domain/media/file_path'
import type { DownloadMessageFileUseCase } from './download_message_file_use_case'
import type { MessageFileServices } from './message_file_services'

const mostBytes = 32 * 1024 * 1024
const nothing = success(null)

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

  /**
   * Returns null if there is no file that a report can contain, or if `isCurrent` has turned false. A failure means
   * that the file could not be downloaded now, but perhaps later.
   */
  call(message: PrivateMessage, isCurrent: () => boolean): Promise<Result<ReportMedia | null>> {
    return AccountContext.run(message.userAccountId, async () => {
      const read = isCurrent() ? await this.read(message, isCurrent) : nothing
      if (!read.ok || !read.value) return read
      const { bytes } = read.value
      if (isCurrent() && bytes.length > 0 && bytes.length <= mostBytes) return read
      read.value.clear()
      return nothing
    })
  }

  private async read(message: PrivateMessage, isCurrent: () => boolean): Promise<Result<ReportMedia | null>> {
    const description = await this.services.descriptions.read(message)
    if (!description.ok || message.id === null) return nothing
    const { type, originalUniqueName, size, mimeType, fileKey } = description.value
    const path = userFilePath(message.senderId, type, originalUniqueName)
    if (path === null || size < 1 || size > mostBytes) return nothing
    const isSealed = message.payload.encryptionType === 'e2ee'
    if (isSealed && !fileKey) return nothing
    if (!(await this.services.files.exists(path))) {
      // The file of a message that expires is not downloaded again for a report.
      if (message.expiresAt || !isCurrent()) return nothing
      const { id } = message
      const downloaded = await this.services.operations.run(id, (signal) => this.download.call(id, signal))
      if (!downloaded.ok) return mayPass(downloaded.failure) ? downloaded : nothing
      if (!isCurrent() || !(await this.services.files.exists(path))) return nothing
    }
    if ((await this.services.files.size(path)) > mostBytes) return nothing
    const bytes =
      isSealed && fileKey
        ? await this.services.encryption.decryptToMemory(path, fileKey)
        : await this.services.files.read(path)
    // Players know this audio format as `audio/mp4`.
    return success(new ReportMedia(mimeType === 'audio/x-m4a' ? 'audio/mp4' : mimeType, bytes))
  }
}
