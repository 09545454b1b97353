import { rm } from 'node:fs/promises'
import type { TestProject } from 'vitest/node'
import { buildClient } from '../phone/build_client'
import { signPeopleIn } from '../phone/signed_in_people'

declare module 'vitest' {
  export interface ProvidedContext {
    clientFolder: string
    /** The folder from `signPeopleIn`, with the phones on which people have signed in already. */
    people: string
  }
}

export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const client = await buildClient()
  const people = await signPeopleIn(client.folder)
  project.provide('clientFolder', client.folder)
  project.provide('people', people)
  return async () => {
    await client.remove()
    await rm(people, { recursive: true })
  }
}
