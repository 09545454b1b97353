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
 * Signs the coach and the athlete in, each on a phone of their own. Returns a folder with the storage of both phones
 * and the state of the services. Copying it takes a moment, while signing in takes seconds.
 */
export async function signPeopleIn(clientFolder: string): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'tavora-people-'))
  // Copies of a phone cannot all refresh the same tokens, so the tokens must last until the last journey has ended.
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

/** Serves the client with services that know both people. */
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

/** Returns the person's phone. The application is not open yet. */
export function takeSignedIn(people: string, person: Person, client: ServedClient, options?: PhoneOptions) {
  return Phone.startCopy(phoneOf(people, person), client, options)
}

const phoneOf = (people: string, { mobile }: Person) => join(people, mobile)
