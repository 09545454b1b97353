import { coach } from '../../local_services/people/first_people'
import { proveNumber } from '../phone/sign_in'
import { journeyAtHome } from './journey'

journeyAtHome(
  'a user whose database is damaged starts over, and gets keys and messages back',
  async ({ takePhone }) => {
    const phone = await takePhone({ of: coach })
    phone.expectError('DatabaseError')
    await phone.open()
    await phone.tap('label.chats')
    phone.services.residents.say(coach.id, 'سلام')
    await phone.see('سلام')
    await phone.close()
    // Opens a file of the same origin, which gives access to the storage without starting the application.
    await phone.open('/icons/icon.svg')
    // Tries until it succeeds, because the worker of the previous page may still hold the files for a moment.
    await phone.page.waitForFunction(damageDatabase, undefined, { polling: 200 })

    await phone.restart()
    await phone.see('startup.damaged')
    await phone.tap('startup.start_over')
    await phone.find('textbox', 'label.phone_number').waitFor()
    await proveNumber(phone, coach)
    await phone.tap('label.chats')
    await phone.see('سلام')
  },
)

/** Runs in the page. Returns false if the files are still in use. */
async function damageDatabase(): Promise<boolean> {
  const root = await navigator.storage.getDirectory()
  const databases = await root.getDirectoryHandle('databases')
  const database = await databases.getDirectoryHandle('tavora.sqlite')
  const files = await database.getDirectoryHandle('.opaque')
  try {
    for await (const file of files.values()) {
      if (!(file instanceof FileSystemFileHandle)) continue
      const writing = await file.createWritable({ keepExistingData: true })
      // Writes after the header that the pool of files keeps at the beginning of each file.
      await writing.write({ type: 'write', position: 4096, data: new Uint8Array(8192).fill(7) })
      await writing.close()
    }
    return true
  } catch {
    return false
  }
}
