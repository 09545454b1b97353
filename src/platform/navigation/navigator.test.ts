import { expect, it } from 'vitest'
import { AppNavigator } from './navigator'

it('returns to an open page as it was left, unless a page above it refuses to close', () => {
  const navigator = new AppNavigator()
  const open = (name: string, kind: 'page' | 'mode' = 'page') => navigator.open(() => null, { name, kind })
  const names = () => navigator.openRoutes.map(({ name }) => name)
  open('chat')
  open('recording', 'mode').addRefusal(() => true)
  open('profile')
  expect(navigator.returnTo('chat')).toBe(true)
  expect(names()).toEqual(['chat', 'recording'])
  open('form').addRefusal(() => true)
  expect(navigator.returnTo('chat')).toBe(false)
  expect(names()).toEqual(['chat', 'recording', 'form'])
})
