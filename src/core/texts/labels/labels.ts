import { accountLabels } from './account'
import { chatLabels } from './chat'
import { commonLabels } from './common'
import { profileLabels } from './profile'
import { securityLabels } from './security'

/** The general labels, titles, buttons and hints by subject. */
export const labels = {
  ...accountLabels,
  ...chatLabels,
  ...commonLabels,
  ...profileLabels,
  ...securityLabels,
}
