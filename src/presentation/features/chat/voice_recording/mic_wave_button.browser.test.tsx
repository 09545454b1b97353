import { expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { fingerClick } from '@/platform/taps/test/finger_click'
import { showView } from '@/presentation/shared/testing/show_view'
import { MicWaveButton } from './mic_wave_button'

it('sends only after a touch that began on the button, not when a finger is lifted from the microphone below', async () => {
  const send = vi.fn()
  showView(<MicWaveButton isLocked onSend={send} />)
  const button = page.getByRole('button')
  await expect.element(button).toBeVisible()
  button.element().dispatchEvent(fingerClick())
  expect(send).not.toHaveBeenCalled()
  await button.click()
  expect(send).toHaveBeenCalledOnce()
})
