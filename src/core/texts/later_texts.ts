import { financial } from './financial'
import { guide } from './guide'
import { exploreLabels } from './labels/explore'
import { sportsActivityLabels } from './labels/sports_activities'
import { sportsProfileLabels } from './labels/sports_profile'
import { notifications } from './notifications'
import { payments } from './payments'
import { sports } from './sports'
import { textTable } from './text_table'
import { workout } from './workout/workout'

/** The texts of pages behind the first screen: whoever loads this file adds them to the table. */
export const laterTexts = {
  ...exploreLabels,
  ...financial,
  ...guide,
  ...notifications,
  ...payments,
  ...sports,
  ...sportsActivityLabels,
  ...sportsProfileLabels,
  ...workout,
}

Object.assign(textTable, laterTexts)
