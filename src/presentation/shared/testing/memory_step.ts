import { success } from '@/core/errors/result'
import type { KeptStep } from '@/domain/account/kept_step'

/** An in-memory `KeptStep`. `value` is the step that is stored. */
export function memoryStep<Step extends { otpExpiresAt: Date }>(): KeptStep<Step> & { value: Step | null } {
  const device: KeptStep<Step> & { value: Step | null } = {
    value: null,
    find: async () => success(device.value),
    save: async (step) => {
      device.value = step
      return success()
    },
    delete: async () => {
      device.value = null
      return success()
    },
  }
  return device
}
