import { AsyncVariable } from '@/platform/async_context/async_variable'

const userAccountId = new AsyncVariable<string>('user_account_id')

/** The account for which the current asynchronous work runs. It need not be the account on screen. */
export const AccountContext = {
  run<R>(accountId: string, body: () => R): R {
    return userAccountId.run(accountId, body)
  },

  get currentId(): string {
    const id = userAccountId.get()
    if (id === undefined) throw new MissingAccountContextError()
    return id
  },

  get currentIdOrNull(): string | null {
    return userAccountId.get() ?? null
  },
}

export class MissingAccountContextError extends Error {
  override readonly name = 'MissingAccountContextError'

  constructor() {
    super(
      'AccountContext.currentId was called outside of AccountContext.run(). Entry points that need an account id must establish the zone on the first call — see AccountUseCase.',
    )
  }
}

/** Returns a proxy of the service whose methods always run for the given account, whoever calls them. */
export function forAccount<T extends object>(accountId: string, service: T): T {
  return new Proxy(service, {
    get: (target, name) => {
      const member = Reflect.get(target, name)
      if (typeof member !== 'function') return member
      return (...values: unknown[]) => AccountContext.run(accountId, () => member.apply(target, values))
    },
  })
}
