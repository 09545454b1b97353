import { success } from '@/core/errors/result'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { askForName } from '../movements/name_dialog'

/** Answers the trimmed name, or nothing. */
export const askForGroupName = (navigator: AppNavigator, name?: string): Promise<string | undefined> =>
  askForName<string>(navigator, {
    title: 'workout.rows.group_name',
    label: 'workout.rows.group_name',
    initialName: name,
    save: async (chosen) => success(chosen),
  })
