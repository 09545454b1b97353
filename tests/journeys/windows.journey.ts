/*
 * Opens the application in two windows of one browser and hands the use of it back and forth.
 * Assigning phone.page decides which window the following steps act on, so each change of window
 * has to come before its steps.
 */
import { coach } from '../../local_services/people/first_people'
import { journeyAtHome } from './journey'

journeyAtHome(
  'a user can continue in another window, with the settings of the first',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: coach, brightness: 'dark' })
    await phone.open()
    await phone.find('button', 'label.open_menu').waitFor()
    const first = phone.page
    // A page of the same context shares cookies and storage with the first, as two windows of one
    // browser do.
    const second = await first.context().newPage()
    phone.page = second
    await phone.open()
    await phone.see('startup.already_open')

    phone.page = first
    await phone.tap('label.open_menu')
    await phone.tap('label.dark_mode')
    // Waits for the changed label before the other window takes over, which then has to show the
    // same one.
    await phone.find('button', 'label.light_mode').waitFor()

    phone.page = second
    await phone.tap('startup.use_here')
    await phone.tap('label.open_menu')
    await phone.find('button', 'label.light_mode').waitFor()

    phone.page = first
    await phone.tap('startup.use_here')
    await phone.find('button', 'label.open_menu').waitFor()
  },
)
