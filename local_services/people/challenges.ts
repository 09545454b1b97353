import { randomBytes, randomInt } from 'node:crypto'
import { Refusal } from '../frame/refusal.ts'
import type { State } from '../frame/state.ts'
import type { ClientDevice } from './sessions.ts'

/** The error codes for an unknown or expired challenge, for a wrong answer, and for too many wrong answers. */
const aboutCodes = [
  'security.authentication.invalid_otp_session',
  'security.authentication.invalid_code',
  'security.authentication.otp_many_attempts',
] as const

const refusals = {
  'sign-in': aboutCodes,
  'two-step password': [
    'security.authentication.session_time_out',
    'security.authentication.invalid_password',
    'security.authentication.password_many_attempts',
  ],
  recovery: aboutCodes,
  'recovery e-mail': [
    'security.authentication.invalid_otp_session',
    'security.recovery.invalid_email_code',
    'security.recovery.too_many_attempts',
  ],
  'phone change': aboutCodes,
  'current number': aboutCodes,
  'new number': aboutCodes,
  deletion: aboutCodes,
} as const

type Purpose = keyof typeof refusals

/** A step of verification: the user still has to enter a code that was sent, or a password. */
export interface Challenge {
  readonly purpose: Purpose
  /** The phone number or e-mail address that the challenge is about. */
  readonly address: string
  readonly code: number | null
  /** For two-step passwords: the device that is signed in once the password is right. */
  readonly device: ClientDevice | null
  readonly expiresAt: number
  failures: number
}

const codeLifetime = 3 * 60_000
/** In milliseconds: for challenges without a code. They last while the user enters a password, or several codes. */
const stepsLifetime = 15 * 60_000
const failuresAllowed = 5
const codesAtOnce = 10

export class Challenges {
  private readonly challenges: Map<string, Challenge>

  constructor(
    state: State,
    private readonly now: () => number,
    private readonly print: (line: string) => void,
  ) {
    this.challenges = state.table('challenges')
  }

  /** Sends a one-time code, which here is only printed. Returns the token that has to come back with the code. */
  sendCode(purpose: Purpose, address: string): string {
    if (this.codesFor(address).length >= codesAtOnce)
      throw new Refusal('security.verification.request_limited')
    const code = randomInt(100_000, 1_000_000)
    this.print(`One-time code for ${address}: ${code}`)
    return this.open(purpose, address, { code })
  }

  open(
    purpose: Purpose,
    address: string,
    { code = null, device = null }: Partial<Pick<Challenge, 'code' | 'device'>> = {},
  ): string {
    for (const [token, { expiresAt }] of this.challenges) {
      if (expiresAt <= this.now()) this.challenges.delete(token)
    }
    const token = randomBytes(18).toString('base64url')
    const expiresAt = this.now() + (code === null ? stepsLifetime : codeLifetime)
    this.challenges.set(token, { purpose, address, code, device, expiresAt, failures: 0 })
    return token
  }

  isAbout(purpose: Purpose, token: string): boolean {
    return this.challenges.get(token)?.purpose === purpose
  }

  /** Returns the challenge of this token. Refuses one that is unknown, expired, or was answered wrongly too often. */
  find(purpose: Purpose, token: string): Challenge {
    const [gone, , tooOften] = refusals[purpose]
    const challenge = this.challenges.get(token)
    if (challenge?.purpose !== purpose || challenge.expiresAt <= this.now()) throw new Refusal(gone)
    if (challenge.failures >= failuresAllowed) throw new Refusal(tooOften)
    return challenge
  }

  /** Ends the challenge if the answer is right. Otherwise counts the failure, and refuses the request. */
  prove(purpose: Purpose, token: string, isRight: (challenge: Challenge) => boolean): Challenge {
    const challenge = this.find(purpose, token)
    if (!isRight(challenge)) {
      challenge.failures += 1
      throw new Refusal(refusals[purpose][1])
    }
    this.challenges.delete(token)
    return challenge
  }

  /** The newest valid code for a number or an e-mail address. */
  lastCode(address: string): number | undefined {
    return this.codesFor(address).at(-1)?.code ?? undefined
  }

  private codesFor(address: string): Challenge[] {
    return [...this.challenges.values()].filter(
      (challenge) =>
        challenge.address === address && challenge.code !== null && challenge.expiresAt > this.now(),
    )
  }
}
