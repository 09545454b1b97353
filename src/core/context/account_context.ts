import { AsyncVariable } from '@/platform/async_context/async_variable'

const userAccountId = new AsyncVariable<string>('user_account_id')

/** The account on whose behalf the running work acts, which need not be the one on screen. */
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

/** The same object, whose operations run on behalf of the account whoever calls them. */
export function forAccount<T extends object>(accountId: string, service: T): T {
  return new Proxy(service, {
    get: (target, name) => {
      const member = Reflect.get(target, name)
      if (typeof member !== 'function') return member
      return (...values: unknown[]) => AccountContext.run(accountId, () => member.apply(target, values))
    },
  })
}
