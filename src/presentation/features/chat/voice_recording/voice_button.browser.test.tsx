import { useState } from 'react'
import { expect, it } from 'vitest'
import { page } from 'vitest/browser'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import { SampleChat } from '../test/sample_chat'
import { RecordingGesture } from './recording_gesture'
import { VoiceButton } from './voice_button'

it('locks the recording if the text comes back and replaces the button under the finger', async () => {
  const gesture = new RecordingGesture(new SampleChat())
  let bringWordsBack = () => {}
  function Actions() {
    const [hasWords, setHasWords] = useState(false)
    bringWordsBack = () => setHasWords(true)
    return hasWords ? null : <VoiceButton gesture={gesture} />
  }
  showView(
    <ServicesContext value={sampleServices}>
      <Actions />
    </ServicesContext>,
  )
  await expect.element(page.getByRole('button')).toBeVisible()
  gesture.press(1)
  await expect.poll(() => gesture.state.stage).toBe('held')
  bringWordsBack()
  await expect.poll(() => gesture.state.stage).toBe('locked')
})

it('starts a locked recording on a single press by a screen reader, which cannot hold the button', async () => {
  const gesture = new RecordingGesture(new SampleChat())
  showView(
    <ServicesContext value={sampleServices}>
      <VoiceButton gesture={gesture} />
    </ServicesContext>,
  )
  const button = page.getByRole('button')
  await expect.element(button).toBeVisible()
  const said: string[] = []
  gesture.effects.subscribe((effect) => said.push(effect))
  const press = { bubbles: true, pointerId: 1, pointerType: 'mouse', detail: 1 }
  for (const type of ['pointerdown', 'pointerup', 'click'])
    button.element().dispatchEvent(new PointerEvent(type, press))
  expect([gesture.state.stage, said]).toEqual(['locked', []])
})
