import { createContext, useContext } from 'react'
import type { Key, ServiceLocator } from './service_locator'

export const ServicesContext = createContext<ServiceLocator | null>(null)

/** Returns a service or route builder that several views need. What only one page needs, it gets as a property. */
export function useService<T>(key: Key<T>): T {
  const services = useContext(ServicesContext)
  if (!services) throw new Error('There are no services above this view.')
  return services.get(key)
}
