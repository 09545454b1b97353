import { createContext, useContext } from 'react'
import type { Key, ServiceLocator } from './service_locator'

export const ServicesContext = createContext<ServiceLocator | null>(null)

/** A service or route builder that views share. What only one page needs, it is given as a property. */
export function useService<T>(key: Key<T>): T {
  const services = useContext(ServicesContext)
  if (!services) throw new Error('There are no services above this view.')
  return services.get(key)
}
