import { expect, it } from 'vitest'
import { AppNavigator } from './navigator'

it('goes back to a page as it was left, unless something above it would be lost', () => {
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
