import { journey } from './journey'

journey('the application starts', async ({ phone }) => {
  await phone.open()
  await phone.see('startup.retry')
})
