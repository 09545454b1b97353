import '@/platform/async_context/install'
import { PageRoot } from '@/composition/start/page_root'
import { type EarlyStart, startApplication } from '@/composition/start/start_application'
import { ApplicationUpdate } from '@/platform/offline/application_update'

export function run({ isDrawn, ...early }: Omit<EarlyStart, 'update'> & { isDrawn: boolean }): void {
  const root = document.getElementById('root')
  if (!root) return
  const update = new ApplicationUpdate()
  const started = startApplication(new PageRoot(root, isDrawn), { ...early, update })
  // In development, the files change all the time, and must not be stored for offline use.
  if (import.meta.env.PROD) void update.start(started)
}
