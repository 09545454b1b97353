import { randomUUID } from 'node:crypto'
import type { RunningLocalServices } from './start_local_services.ts'

export const security = '/security/api/v1'

interface Answer {
  status: number
  // Untyped on purpose: tests check the fields that they need, as a client has to.
  body: Record<string, unknown>
}

/** A simulated device that talks to the running services as clients do, but uses none of the client's code. */
export class TestClient {
  accessToken = ''
  refreshToken = ''
  private readonly installationId = randomUUID()

  constructor(private readonly running: RunningLocalServices) {}

  async request(method: string, path: string, body?: unknown): Promise<Answer> {
    const response = await fetch(this.running.origin + path, {
      method,
      body: body === undefined ? undefined : JSON.stringify(body),
      headers: {
        ...(body !== undefined && { 'content-type': 'application/json; charset=UTF-8' }),
        ...(this.accessToken && { authorization: `Bearer ${this.accessToken}` }),
      },
    })
    const text = await response.text()
    const isJson = response.headers.get('content-type')?.startsWith('application/json')
    return { status: response.status, body: isJson ? JSON.parse(text) : { text } }
  }

  async requestCode(mobile: string): Promise<string> {
    const { body } = await this.request('GET', `${security}/Verification/${encodeURIComponent(mobile)}`)
    return String(body.text)
  }

  /** Verifies the number with a one-time code. This signs the user in, unless the account also has a password. */
  async verify(mobile: string): Promise<Answer> {
    const otpToken = await this.requestCode(mobile)
    const answer = await this.request('POST', `${security}/User/Authentication`, {
      mobile,
      code: this.running.services.lastCode(mobile),
      otpToken,
      policiesAccepted: true,
      client: {
        installationId: this.installationId,
        clientApp: 'test',
        platform: 'android',
        deviceName: 'Test',
        osVersion: '14',
      },
    })
    this.keepTokens(answer)
    return answer
  }

  async refresh(): Promise<Answer> {
    const answer = await this.request('POST', `${security}/User/RefreshToken`, {
      refreshToken: this.refreshToken,
    })
    if (answer.status === 200) {
      this.accessToken = String(answer.body.accessToken)
      this.refreshToken = String(answer.body.refreshToken)
    }
    return answer
  }

  keepTokens({ body }: Answer) {
    this.accessToken = String(body.token ?? '')
    this.refreshToken = String(body.sessionSelector ?? '')
  }
}
