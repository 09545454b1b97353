import { success } from '@/core/errors/result'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { askForName } from '../movements/name_dialog'

/** Returns the trimmed name, or undefined if the coach cancels. */
export const askForGroupName = (navigator: AppNavigator, name?: string): Promise<string | undefined> =>
  askForName<string>(navigator, {
    title: 'workout.rows.group_name',
    label: 'workout.rows.group_name',
    initialName: name,
    save: async (chosen) => success(chosen),
  })
