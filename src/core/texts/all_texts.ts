import { app } from './app'
import { calendar } from './calendar'
import { chat } from './chat'
import { deviceSessions } from './device_sessions'
import { errors } from './errors'
import { financial } from './financial'
import { guide } from './guide'
import { help } from './help'
import { exploreLabels } from './labels/explore'
import { labels } from './labels/labels'
import { sportsActivityLabels } from './labels/sports_activities'
import { sportsProfileLabels } from './labels/sports_profile'
import { notifications } from './notifications'
import { onboarding } from './onboarding'
import { payments } from './payments'
import { profilePrivacy } from './profile_privacy'
import { sports } from './sports'
import { startup } from './startup'
import { workout } from './workout/workout'

/**
 * The texts of all subjects; each subject has a module. In the built application, each text is moved to the first code
 * that uses it (`scripts/build/texts_with_views.ts`), so that a large table does not slow down the start.
 */
export const allTexts = {
  ...app,
  ...calendar,
  ...chat,
  ...deviceSessions,
  ...errors,
  ...exploreLabels,
  ...financial,
  ...guide,
  ...help,
  ...labels,
  ...notifications,
  ...onboarding,
  ...payments,
  ...profilePrivacy,
  ...sports,
  ...sportsActivityLabels,
  ...sportsProfileLabels,
  ...startup,
  ...workout,
}
