/*
 * Shows the list of workspaces, the steps to join a new one, and the home page for people whose
 * workspaces are new, expired or not loaded. workspaces, chooseSports and seePrice each continue
 * from the one before, and join_confirm goes one step further. Looks that need special data order
 * it through answer before they sign in, because the app may load its workspaces as soon as it has
 * an account.
 */
import { athlete, coach } from '../../local_services/people/first_people'
import { sports } from '../../local_services/people/sports'
import type { Phone } from '../phone/phone'
import { signIn, signUp } from '../phone/sign_in'
import type { Screens } from './look'

async function workspaces(phone: Phone, person: { mobile: string }) {
  await signIn(phone, person)
  await phone.tap('label.open_menu')
  await phone.tap('drawer.switch_workspace')
  await phone.see('label.join_workspace')
}

/**
 * Paths are given without the common prefix. Nine times leaves room for repeated requests for the
 * same list.
 */
const answer = (phone: Phone, path: string, body: unknown) =>
  phone.services.faults.order({
    method: 'GET',
    path: `/workspace/api/${path}`,
    times: 9,
    answer: { status: 200, body },
  })

async function chooseSports(phone: Phone) {
  await workspaces(phone, coach)
  await phone.tap('label.join_workspace')
  // The names are literal English ones and match a part of a checkbox's name, whatever its case.
  for (const name of ['Running', 'Swimming']) await phone.page.getByRole('checkbox', { name }).click()
}

async function seePrice(phone: Phone) {
  await chooseSports(phone)
  await phone.tap('label.continue')
  // The code is typed before the wait, so the look shows the final amount together with a filled
  // field.
  await phone.write('salam', 'label.discount_code')
  await phone.see('label.final_amount')
}

export const screens: Screens = {
  workspaces: (phone) => workspaces(phone, coach),
  workspaces_many: async (phone) => {
    // Lists the sports once for each of two roles, so five sports would give ten workspaces. The
    // index restarts with the role, and a remainder of 1 marks an expired one: with five sports,
    // those at 1 and 4 in both halves.
    const body = [1, 2].flatMap((role) =>
      sports.map(({ id, name }, index) => ({
        categoryId: id,
        categoryName: name.fa,
        categoryNameTranslations: name,
        role,
        status: index % 3 === 1 ? 'Expired' : 'Active',
      })),
    )
    answer(phone, 'MyWorkspaces', body)
    await workspaces(phone, coach)
  },
  join_sports: chooseSports,
  join_deep: async (phone) => {
    const swim = {
      id: 's3',
      name: 'شنا',
      isSelectable: true,
      description: 'استخر و آب‌های آزاد',
      children: [{ id: 's4', name: 'پروانه', isSelectable: true }],
    }
    // A tree four levels deep, in which two groups have to be opened before a sport can be chosen.
    // The groups have no isSelectable, so the two taps on names go down the tree and do not choose
    // anything.
    const body = [
      {
        id: 's1',
        name: 'آبی',
        latinName: 'sport',
        children: [{ id: 's2', name: 'استخر', children: [swim] }],
      },
      { id: 's5', name: 'زمستانی', latinName: 'sport' },
    ]
    answer(phone, 'WorkspaceCategories/Catalog', body)
    await workspaces(phone, coach)
    await phone.tap('label.join_workspace')
    await phone.tap('آبی')
    await phone.tap('استخر')
    // No name is needed while one checkbox is on show. Playwright refuses to click when several
    // match, so this also checks that the level below is still closed.
    await phone.page.getByRole('checkbox').click()
  },
  join_price: seePrice,
  join_confirm: async (phone) => {
    await seePrice(phone)
    await phone.tap('label.continue')
    await phone.see('label.role')
  },
  home_newcomer: async (phone) => {
    await phone.open()
    // Signs up a new person instead of using the coach or the athlete, whose homes already have
    // content.
    await signUp(phone)
    await phone.see('workout.home.start_title')
  },
  home_failed: async (phone) => {
    // Two errors are announced, since the failed request and the app's own report of it use
    // different words.
    phone.expectError('503')
    phone.expectError('ServerFailure')
    phone.services.faults.order({
      method: 'GET',
      path: '/workspace/api/MyWorkspaces',
      times: 9,
      answer: { status: 503 },
    })
    await signIn(phone, coach)
    await phone.see('workout.home.load_workspaces_failed')
  },
  home_expired: async (phone) => {
    await workspaces(phone, athlete)
    await phone.page.getByRole('button', { name: phone.words('drawer.history_only') }).click()
    // The list of workspaces has to be gone before going back, or the step back could act on the
    // list instead of the page behind it.
    await phone.find('button', 'label.join_workspace').waitFor({ state: 'hidden' })
    await phone.back()
    await phone.see('sports.subscription.renew')
  },
}
