import { accountLabels } from './account'
import { chatLabels } from './chat'
import { commonLabels } from './common'
import { exploreLabels } from './explore'
import { profileLabels } from './profile'
import { securityLabels } from './security'
import { sportsActivityLabels } from './sports_activities'
import { sportsProfileLabels } from './sports_profile'

/** The general labels, titles, buttons and hints of every screen, by subject. */
export const labels = {
  ...accountLabels,
  ...chatLabels,
  ...commonLabels,
  ...exploreLabels,
  ...profileLabels,
  ...securityLabels,
  ...sportsActivityLabels,
  ...sportsProfileLabels,
}
