import type { LocalServicesOptions } from '../../local_services/local_services'
import { type RunningLocalServices, startLocalServices } from '../../local_services/start_local_services'

// The time zone of the phones, so that the services and the phones agree on what is due today.
process.env.TZ = 'Asia/Tehran'

export interface ServedClient extends RunningLocalServices {
  /** What the services found wrong, such as requests that they cannot read, and errors that the client reported. */
  readonly complaints: string[]
}

/** Serves a build of the client, with all services at the same origin. With `hasFileHost`, files have another one. */
export async function serveClient(
  clientFolder: string,
  stateFolder?: string,
  options: Pick<LocalServicesOptions, 'accessTokenSeconds'> & { hasFileHost?: boolean } = {},
): Promise<ServedClient> {
  const complaints: string[] = []
  const print = (line: string) => {
    if (!line.startsWith('One-time code')) complaints.push(line)
  }
  return { ...(await startLocalServices({ ...options, clientFolder, stateFolder, print })), complaints }
}
