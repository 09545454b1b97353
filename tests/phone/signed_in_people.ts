import { cp, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { athlete, coach } from '../../local_services/people/first_people'
import { Phone, type PhoneOptions } from './phone'
import { type ServedClient, serveClient } from './serve_client'
import { signIn } from './sign_in'

interface Person {
  mobile: string
}

/**
 * The two first people at home in the application, each on an own phone. Signing in takes seconds, a copy of this
 * folder a moment: it holds the phones' storages and what the services know.
 */
export async function signPeopleIn(clientFolder: string): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'tavora-people-'))
  // Copies of a phone cannot exchange the same tokens, so these must last until the last journey has ended.
  const client = await serveClient(clientFolder, join(folder, 'services'), { accessTokenSeconds: 7200 })
  for (const person of [coach, athlete]) {
    const phone = await Phone.startIn(phoneOf(folder, person), client)
    await signIn(phone, person)
    await phone.settle()
    await phone.end()
  }
  await client.close()
  return folder
}

/** Services that know both people. */
export async function serveSignedIn(
  clientFolder: string,
  people: string,
  options?: { hasFileHost: boolean },
): Promise<ServedClient> {
  const stateFolder = await mkdtemp(join(tmpdir(), 'tavora-services-'))
  await cp(join(people, 'services'), stateFolder, { recursive: true })
  const client = await serveClient(clientFolder, stateFolder, options)
  return {
    ...client,
    close: async () => {
      await client.close()
      await rm(stateFolder, { recursive: true })
    },
  }
}

/** The person's phone; the application is not open yet. */
export function takeSignedIn(people: string, person: Person, client: ServedClient, options?: PhoneOptions) {
  return Phone.startCopy(phoneOf(people, person), client, options)
}

const phoneOf = (people: string, { mobile }: Person) => join(people, mobile)
