/*
 * Runs the guard with a real navigator and a hand-made source of accounts, and compares the names
 * of the open routes.
 */
import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import type { AuthState } from '@/application/account/auth_state_manager'
import { AppNavigator } from '@/platform/navigation/navigator'
import { MemoryPreferences } from '@/platform/preferences/memory_preferences'
import { AccountNavigationReadiness } from './account_navigation_readiness'
import { guardAccountRoutes } from './account_route_guard'

it('closes the pages of an account when another one comes on screen, but not those that the new account opens', () => {
  const accounts = { currentUserId: 'a', authStateStream: new Subject<AuthState>() }
  const navigator = new AppNavigator()
  const names = () => navigator.routes.map(({ name }) => name)
  const change = (userId: string) => {
    // Has to come before the emission: the guard ignores the emitted value and reads this field,
    // while `next` is still running.
    accounts.currentUserId = userId
    accounts.authStateStream.next({ currentUser: null, accounts: [] })
  }
  guardAccountRoutes(accounts, navigator, new AccountNavigationReadiness(new MemoryPreferences()))
  navigator.open(() => null, { name: 'settings of a' })
  // The same id again, as when only other account data changes, so nothing may close.
  change('a')
  expect(names()).toEqual(['settings of a'])
  // The old page closes within this call, which is why the page opened next survives.
  change('b')
  navigator.open(() => null, { name: 'recovery of b' })
  expect(names()).toEqual(['recovery of b'])
})
