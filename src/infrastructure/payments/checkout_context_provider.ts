import { ValidationException } from '@/core/exceptions/server_exception'
import type {
  ClientInstallation,
  ClientInstallationProvider,
} from '@/domain/device/client_installation_provider'
import type { StoreBilling } from '@/domain/payments/store_billing'
import { within } from '@/platform/promises/within'

/** What the wallet service has to know to choose how something can be paid. */
export interface CheckoutContext {
  readonly platform: 'Android'
  readonly installation: ClientInstallation
  readonly bazaarAvailability: StoreAvailability
  /** Asks for another way to pay, because the app store is not installed. */
  readonly requestFallback: boolean
}

type StoreAvailability = 'Available' | 'NotInstalled' | 'TemporarilyUnavailable' | 'NotChecked'

const longestWait = 10_000

export class CheckoutContextProvider {
  constructor(
    private readonly installations: ClientInstallationProvider,
    private readonly store: StoreBilling | null,
  ) {}

  async read(): Promise<CheckoutContext> {
    const installation = await this.readInstallation()
    const bazaarAvailability = this.store ? await findAvailability(this.store) : 'NotChecked'
    return {
      platform: 'Android',
      installation,
      bazaarAvailability,
      requestFallback: bazaarAvailability === 'NotInstalled',
    }
  }

  private async readInstallation(): Promise<ClientInstallation> {
    try {
      return await within(longestWait, this.installations.load())
    } catch {
      throw new ValidationException('payment.installation_state_unavailable')
    }
  }
}

/** Checks the app store without buying anything. Never throws: the service decides what an error means. */
async function findAvailability(store: StoreBilling): Promise<StoreAvailability> {
  try {
    if (!(await within(longestWait, store.isInstalled()))) return 'NotInstalled'
    const isConnected = new Promise<boolean>((resolve, reject) => store.connect(resolve).catch(reject))
    return (await within(longestWait, isConnected)) ? 'Available' : 'TemporarilyUnavailable'
  } catch {
    return 'TemporarilyUnavailable'
  } finally {
    await within(3000, store.disconnect()).catch(() => {})
  }
}
