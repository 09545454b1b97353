/*
 * Starts the application in the page's `root` element, if there is one. The first import is
 * evaluated before the others.
 */
import '@/platform/async_context/install'
import { createRoot } from 'react-dom/client'
import { type EarlyStart, startApplication } from '@/composition/start/start_application'
import { ApplicationUpdate } from '@/platform/offline/application_update'

/**
 * Callers can't pass `update`, because the application and `update.start` must share one object.
 */
export function run(early: Omit<EarlyStart, 'update'>): void {
  const root = document.getElementById('root')
  if (!root) return
  const update = new ApplicationUpdate()
  const started = startApplication(createRoot(root), { ...early, update })
  // In development the files change under the browser's hands.
  if (import.meta.env.PROD) void update.start(started)
}
