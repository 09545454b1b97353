import { signUp } from '../phone/sign_in'
import { journey } from './journey'

journey('a new user follows the guide, continues after a restart, and starts it again', async ({ phone }) => {
  await phone.showGuide()
  await phone.open()
  await signUp(phone)
  await phone.see('guide.target.home.tabs')
  await phone.tap('label.next')
  await phone.see('guide.target.home.menu')
  await phone.restart()
  await phone.see('guide.target.home.menu')
  // Opening the menu completes this step of the guide.
  await phone.tap('label.open_menu')
  await phone.see('drawer.current_account')
  await phone.back()
  await phone.tap('label.settings')
  await phone.see('guide.target.settings.language')
  await phone.tap('guide.close')

  await phone.tap('guide.center_title')
  const [first] = await phone.page.getByRole('button', { name: phone.words('guide.start') }).all()
  await first?.tap()
  await phone.see('guide.target.home.tabs')
})

journey(
  'a user without a backup of the key is warned in the list of chats until there is one',
  async ({ phone }) => {
    await phone.open()
    await signUp(phone, { mobile: '+989121112244' })
    await phone.tap('label.chats')
    await phone.tap('guide.backup.missing')
    await phone.see('guide.backup.explanation')
    await phone.tap('guide.backup.create')
    await phone.write('blue horse 7', 'label.password')
    await phone.write('blue horse 7', 'label.confirm_password')
    await phone.tap('label.e2ee_backup_create_confirm')
    await phone.find('button', 'guide.backup.missing').waitFor({ state: 'detached' })
    await phone.find('heading', 'label.chats').waitFor()
  },
)
