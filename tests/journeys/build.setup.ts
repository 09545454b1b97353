import type { TestProject } from 'vitest/node'
import { buildClient } from '../phone/build_client'

declare module 'vitest' {
  export interface ProvidedContext {
    clientFolder: string
  }
}

export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const { folder, remove } = await buildClient()
  project.provide('clientFolder', folder)
  return remove
}
