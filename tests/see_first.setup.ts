import { beforeAll } from 'vitest'
import { commands } from 'vitest/browser'

declare module 'vitest/internal/browser' {
  interface BrowserCommands {
    seeFirst: () => Promise<void>
  }
}

beforeAll(() => commands.seeFirst())
