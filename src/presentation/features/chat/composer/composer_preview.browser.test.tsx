import { expect, it } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { SampleChat } from '../test/sample_chat'
import { sampleMessage } from '../test/sample_conversation'
import { ComposerPreview } from './composer_preview'

it('closes "Unsaved changes" once the edit is saved, because "Save" would send whatever is in the field by then', async () => {
  const editing = { message: sampleMessage(1, 'short'), isSaving: true }
  const nothing = () => {}
  const chat = Object.assign(new SampleChat({ editing }), { cancelEdit: nothing, cancelReply: nothing })
  const navigator = showView(<ComposerPreview chat={chat} text="longer" onSaved={nothing} />)
  await expect.element(page.getByText('short')).toBeVisible()
  navigator.back()
  await expect.element(page.getByText('Unsaved changes')).toBeVisible()
  chat.show({ editing: null })
  await expect.poll(() => navigator.openRoutes).toEqual([])
})
