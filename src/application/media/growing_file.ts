import type { FilePath } from '@/domain/media/file_path'
import type { PrivateFiles } from '@/platform/files/private_files'
import { wait } from '@/platform/promises/wait'

/** In milliseconds: a phone's storage takes a few larger pieces better than many small ones. */
const pause = 300

/** Brings to the device what is still being made, in case the application ends. Its maker has the whole in memory. */
export class GrowingFile {
  private pieces: Uint8Array[] = []
  private length = 0
  private isWriting = false
  private hasEnded = false

  constructor(
    private readonly files: Pick<PrivateFiles, 'writeAt'>,
    private readonly path: FilePath,
  ) {}

  readonly add = (piece: Uint8Array): void => {
    this.pieces.push(piece.slice())
    if (!this.isWriting) void this.write()
  }

  /** From now on the path is somebody else's. */
  end(): void {
    this.hasEnded = true
  }

  private async write(): Promise<void> {
    this.isWriting = true
    await wait(pause)
    const pieces = this.pieces.splice(0)
    const length = pieces.reduce((sum, piece) => sum + piece.length, 0)
    try {
      if (!this.hasEnded) await this.files.writeAt(this.path, this.length, pieces)
    } catch {
      // What is in memory waits until the device has room; behind a gap nothing could be played.
      this.end()
    }
    this.length += length
    this.isWriting = false
  }
}
