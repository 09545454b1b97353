/**
 * The guides, with the controls that each of them explains one after another. The names of guides and controls are
 * stored with the user's progress, so they must not change.
 */
export const appGuideCatalog = {
  home: ['home.tabs', 'home.menu'],
  explore: ['explore.filters', 'explore.display', 'explore.person'],
  chats: ['chats.create', 'chats.connection', 'chats.row'],
  conversation: [
    'conversation.profile',
    'conversation.security',
    'conversation.attach',
    'conversation.voice',
  ],
  profile: ['profile.avatar', 'profile.username', 'profile.info'],
  profileInfo: ['profileInfo.privacy', 'profileInfo.form', 'profileInfo.save'],
  workspace: ['workspace.categories', 'workspace.conditions', 'workspace.submit'],
  settings: ['settings.language', 'settings.notifications'],
  security: ['security.twoFactor', 'security.backup', 'security.devices'],
} as const

export type AppGuideId = keyof typeof appGuideCatalog
export type AppGuideStep = (typeof appGuideCatalog)[AppGuideId][number]

export const appGuideIds = Object.keys(appGuideCatalog) as AppGuideId[]

/** How far a user has come in a guide. */
export interface AppGuideProgress {
  /** The index of the next control to explain. */
  readonly step: number
  /** The user has closed the guide. */
  readonly dismissed: boolean
  /** The guide has passed its last control. Controls that the page did not have were skipped. */
  readonly completed: boolean
}

export const guideNotBegun: AppGuideProgress = { step: 0, dismissed: false, completed: false }

/** Returns the control that the guide explains next; null if the guide is over. */
export function nextStepOf(guide: AppGuideId, progress: AppGuideProgress): AppGuideStep | null {
  if (progress.dismissed || progress.completed) return null
  return appGuideCatalog[guide][progress.step] ?? null
}
