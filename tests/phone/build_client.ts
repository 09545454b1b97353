import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type InlineConfig } from 'vite'

export interface BuiltClient {
  readonly folder: string
  remove(): Promise<void>
}

/** The production build in a folder of its own, so that others may build at the same time. */
export async function buildClient(config: InlineConfig['build'] = {}): Promise<BuiltClient> {
  const folder = await mkdtemp(join(tmpdir(), 'tavora-client-'))
  await build({
    logLevel: 'warn',
    build: { ...config, outDir: folder, emptyOutDir: true, reportCompressedSize: false },
  })
  return { folder, remove: () => rm(folder, { recursive: true }) }
}
