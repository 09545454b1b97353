import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { pushSettings } from './push_service'

const root = resolve(import.meta.dirname, '../..')
/** Any port, because the local services choose a free one for files. */
const fileHosts = 'http://127.0.0.1:*'
const vite = join(root, 'node_modules/vite/bin/vite.js')

export interface BuiltClient {
  readonly folder: string
  remove(): Promise<void>
}

/**
 * Builds the client in a folder of its own, so that others can build at the same time. The build runs in a separate
 * process, because in the process of the tests, the libraries would be built for testing.
 */
export async function buildClient({ config = 'vite.config.ts' } = {}): Promise<BuiltClient> {
  const folder = await mkdtemp(join(tmpdir(), 'tavora-client-'))
  const remove = () => rm(folder, { recursive: true })
  const building = spawn(
    process.execPath,
    [
      vite,
      'build',
      '--config',
      config,
      '--outDir',
      folder,
      '--emptyOutDir',
      '--bypass-lock',
      '--logLevel',
      'error',
    ],
    {
      cwd: root,
      env: { ...process.env, ...pushSettings, TAVORA_FILE_HOSTS: fileHosts, NODE_ENV: 'production' },
      stdio: ['ignore', 'ignore', 'inherit'],
    },
  )
  const [exitCode] = await once(building, 'exit')
  if (exitCode !== 0) {
    await remove()
    throw new Error('The client could not be built; the reason stands above.')
  }
  return { folder, remove }
}
