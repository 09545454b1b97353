import { createContext, useContext } from 'react'
import type { Key, ServiceLocator } from './service_locator'

export const ServicesContext = createContext<ServiceLocator | null>(null)

/** Returns a registered service or route builder. What only one page needs, it mostly gets as a property instead. */
export function useService<T>(key: Key<T>): T {
  const services = useContext(ServicesContext)
  if (!services) throw new Error('There are no services above this view.')
  return services.get(key)
}
