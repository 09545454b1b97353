import type { FilePath } from '@/domain/media/file_path'
import type { PrivateFiles } from '@/platform/files/private_files'
import { wait } from '@/platform/promises/wait'

/** In milliseconds between two writes: a few large writes are faster than many small ones. */
const pause = 300

/** Writes a file while it is being created, in case the application ends. The caller still has all of it in memory. */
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

  /** Stops writing, because something else uses the path from now on. */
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
      // Nothing more is written: after a gap, the file could not be played. The whole content is still in memory.
      this.end()
    }
    this.length += length
    this.isWriting = false
  }
}
