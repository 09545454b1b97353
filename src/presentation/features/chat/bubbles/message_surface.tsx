import { styled } from '@mui/material/styles'
import type { ReactNode } from 'react'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { ChatTheme } from '@/core/theme/chat_theme'
import { black, white, withAlpha } from '@/core/theme/colors'
import { firstLine } from '@/core/theme/first_line'
import { lightDark } from '@/core/theme/light_dark'

/**
 * Styles all bubbles inside it. The bubbles are plain elements, because scrolling creates dozens of them, and a styled
 * component for each would cost several times as much.
 */
export function MessageSurface({ children }: { children: ReactNode }) {
  return (
    <LeftToRight>
      <Surface>{children}</Surface>
    </LeftToRight>
  )
}

/** SVG path of the reply icon, in a square of 24 pixels. */
const replySign =
  'M10 9V7.41c0-.89-1.08-1.34-1.71-.71L3.7 11.29c-.39.39-.39 1.02 0 1.41l4.59 4.59c.63.63 1.71.19 1.71-.7V14.9c5 0 8.5 1.6 11 5.1-1-5-4-10-11-11'

const link = lightDark('#0b6bcb', '#7cc4ff')

const Surface = styled('div')(({ theme }) => {
  const { roles, extraColors, typography } = theme
  const quote = { sent: ChatTheme.replyPreview(true), received: ChatTheme.replyPreview(false) }
  return {
    position: 'relative',
    flex: 1,
    minHeight: 0,
    display: 'flex',
    flexDirection: 'column',

    // The scrolling list. Because of `column-reverse`, its scroll position is 0 at the newest message.
    '.view': {
      flex: 1,
      minHeight: 0,
      display: 'flex',
      flexDirection: 'column-reverse',
      overflowX: 'hidden',
      overflowY: 'auto',
      // Only vertically: horizontal swipes must reach `html`, which keeps browsers from taking them for "back".
      overscrollBehaviorY: 'contain',
      outline: 'none',
      '&:focus-visible': { boxShadow: `inset 0 0 0 2px ${roles.primary}` },
    },
    '.content': { flex: 'none', padding: '8px 0', willChange: 'transform' },
    '.room, .day': { overflowAnchor: 'none' },
    // Days are a pixel wider than the list, so that none is ever fully visible. Otherwise the browser's scroll
    // anchoring would hold on to the start of a day, where older messages are added, and not to a row.
    '.content > section': { marginLeft: -1, paddingLeft: 1 },
    '.day': {
      position: 'sticky',
      top: 8,
      zIndex: 1,
      display: 'flex',
      justifyContent: 'center',
      margin: '12px 0 4px',
      pointerEvents: 'none',
      containerType: 'scroll-state',
      '& span': {
        transition: 'opacity 250ms',
        ...typography.labelSmall,
        padding: '3px 10px',
        borderRadius: '12px',
        color: lightDark('#fff', '#e8f1f1'),
        backgroundColor: lightDark('rgb(40 78 82 / 75%)', 'rgb(9 22 24 / 65%)'),
      },
    },

    // The heading of a day that sticks to the top is visible only during scrolling. At rest, it would cover the text.
    '@container scroll-state(stuck: top)': { '.view:not([data-scrolling]) .day span': { opacity: 0 } },

    '.row': {
      position: 'relative',
      display: 'flex',
      padding: '6px 8px 0',
      outline: 'none',
      touchAction: 'pan-x pan-y',
      contain: 'layout style',
      '&[data-continued="true"]': { paddingTop: 2 },
      '&[data-side="sent"]': { justifyContent: 'flex-end' },
    },

    // Names the sender for screen readers only. Everybody else sees it by the side on which the bubble is.
    '.speaker': {
      position: 'absolute',
      width: 1,
      height: 1,
      overflow: 'hidden',
      clipPath: 'inset(50%)',
      userSelect: 'none',
    },

    // A row that a finger swipes to the side: the bubble follows the finger, and a reply icon appears beside it.
    '[data-pulled]': {
      '& > .bubble': { transform: 'translateX(calc(var(--pull) * -1px))' },
      '&::before, &::after': {
        content: '""',
        position: 'absolute',
        right: 16,
        top: 'calc(50% - 15px)',
        width: 36,
        height: 36,
        opacity: 'calc(var(--pull) / 50)',
      },
      '&::before': { borderRadius: '50%', backgroundColor: withAlpha(roles.primary, 0.15) },
      '&::after': {
        clipPath: `path("${replySign}")`,
        translate: '6px 6px',
        backgroundColor: roles.primary,
      },
    },
    // The list must not scroll during such a swipe, although no thumb moves exactly horizontally.
    '.view:has([data-pulled])': { overflowY: 'hidden' },
    '[data-pressed] .bubble': { filter: 'brightness(0.93)' },
    '.loading': { display: 'flex', justifyContent: 'center', height: 36, overflowAnchor: 'none' },

    '.bubble': {
      position: 'relative',
      minWidth: 0,
      maxWidth: 'min(80%, 34rem)',
      padding: '6px 10px',
      boxShadow: `0 1px 1px ${black(0.08)}`,
      transition: 'background-color 300ms, box-shadow 300ms',
      '@media (pointer: coarse)': { userSelect: 'none', WebkitTouchCallout: 'none' },
    },
    '[data-side="sent"] .bubble': ChatTheme.sentBubbleDecoration,
    '[data-side="received"] .bubble': ChatTheme.receivedBubbleDecoration,
    '[data-goes-on="true"] .bubble': { borderRadius: 16 },
    '[data-highlighted="true"] .bubble': {
      backgroundColor: withAlpha(roles.tertiaryContainer, 0.95),
      boxShadow: `0 0 0 1px ${roles.tertiary}`,
    },
    '.row:focus-visible .bubble': { outline: `2px solid ${roles.primary}`, outlineOffset: 2 },

    '.text': {
      display: 'flow-root',
      margin: 0,
      whiteSpace: 'pre-wrap',
      overflowWrap: 'anywhere',
      unicodeBidi: 'plaintext',
      textAlign: 'start',
    },
    '[data-side="sent"] .text': ChatTheme.sentMessageTextStyle(theme),
    '[data-side="received"] .text': ChatTheme.receivedMessageTextStyle(theme),
    '.text a, .mention': { color: link, textDecoration: 'underline', textUnderlineOffset: 3 },
    '.mention': { all: 'unset', cursor: 'pointer', color: link, unicodeBidi: 'isolate' },
    '.mention[aria-busy="true"]': { animation: 'look-up 700ms ease-in-out 200ms infinite alternate' },
    '@keyframes look-up': { to: { opacity: 0.3 } },
    '.rest': { all: 'unset', cursor: 'pointer', display: 'block', padding: '8px 0', color: link },
    '[data-look="damaged"] .text': { opacity: 0.7 },

    '.footer': {
      ...typography.labelSmall,
      float: 'inline-end',
      display: 'inline-flex',
      alignItems: 'center',
      gap: 4,
      // The footer is on the last line of the text if there is room, otherwise below it.
      margin: '6px 0 -2px',
      marginInlineStart: 8,
      fontWeight: 400,
      whiteSpace: 'nowrap',
      userSelect: 'none',
    },
    '[data-side="sent"] .footer': { color: ChatTheme.timeRightTextStyle(theme).color },
    '[data-side="received"] .footer': { color: ChatTheme.timeLeftTextStyle(theme).color },
    '.status[data-status="seen"]': { stroke: extraColors.lightBlue },
    '.status[data-status="failed"]': { stroke: roles.error },
    '.lifetime': { display: 'inline-flex', alignItems: 'center', gap: 2, fontWeight: 600 },
    '.flame': {
      position: 'relative',
      display: 'inline-flex',
      '& svg': { fontSize: '0.875rem' },
      '& svg:first-of-type': { opacity: 0.25 },
      '& svg:last-of-type': { position: 'absolute', inset: 0 },
    },
    '@keyframes burn': { from: { clipPath: 'inset(0)' }, to: { clipPath: 'inset(100% 0 0)' } },

    '.quote': {
      all: 'unset',
      boxSizing: 'border-box',
      display: 'block',
      width: '100%',
      minWidth: '8rem',
      margin: '2px 0 4px',
      padding: '4px 10px',
      borderLeft: '3px solid',
      borderRadius: 6,
      cursor: 'pointer',
      // Shows that the tap has worked, because loading the quoted message can take a while.
      '&:active': { filter: 'brightness(0.85)' },
      '& > span': firstLine,
    },
    ...Object.fromEntries(
      Object.entries(quote).map(([side, look]) => [
        `[data-side="${side}"] .quote`,
        {
          borderColor: look.accentColor,
          backgroundColor: look.backgroundColor,
          '& .author': look.titleTextStyle(theme),
          '& .words': look.subtitleTextStyle(theme),
        },
      ]),
    ),

    '[data-look="image"], [data-look="video"]': {
      padding: 3,
      '& .quote': { margin: '3px 3px 6px', width: 'calc(100% - 6px)' },
      // The quote must not make the picture wider.
      '& .quote > span': { width: 0, minWidth: '100%' },
    },
    '.frame': {
      position: 'relative',
      maxWidth: '100%',
      overflow: 'hidden',
      borderRadius: 13,
      '& .open': { all: 'unset', position: 'absolute', inset: 0, display: 'grid', cursor: 'pointer' },
      '& .sign, & .expand': {
        display: 'grid',
        placeItems: 'center',
        borderRadius: '50%',
        color: white(1),
        backgroundColor: black(0.5),
      },
      '& .sign': { placeSelf: 'center', width: 52, height: 52, transition: 'opacity 180ms', fontSize: 0 },
      '& .sign > svg': { fontSize: 34 },
      '& [data-playing="true"] .sign:not(:has(.MuiCircularProgress-root))': { opacity: 0 },
      '& .expand': {
        position: 'absolute',
        top: 8,
        right: 8,
        width: 36,
        height: 36,
        padding: 0,
        border: 0,
        cursor: 'pointer',
      },
      '& .progress': {
        position: 'absolute',
        inset: 'auto 0 0',
        height: 3,
        transformOrigin: 'left',
        transition: 'transform 260ms linear',
        backgroundColor: white(0.9),
      },
      '& .footer, & .clock': {
        ...typography.labelSmall,
        position: 'absolute',
        margin: 0,
        padding: '1px 7px',
        borderRadius: 10,
        color: white(1),
        // Dark enough for white text on a white picture.
        backgroundColor: black(0.55),
        pointerEvents: 'none',
      },
      '& .clock': { top: 8, left: 8 },
      '& .footer': { bottom: 7 },
      '& .footer .status': { stroke: white(1), '&[data-status="seen"]': { stroke: '#7fd4ff' } },
    },
    '[data-side="sent"] .frame .footer': { right: 7 },
    '[data-side="received"] .frame .footer': { left: 7 },

    '[data-side="received"] .voice .footer': { float: 'left', margin: 0 },
    '.voice': { width: 264, maxWidth: '100%', display: 'flow-root', '& .footer': { marginTop: 0 } },

    '[data-look="emoji"]': {
      '&.bubble': { backgroundColor: 'transparent', boxShadow: 'none', padding: 0 },
      '& .text': { fontSize: '2.75rem', lineHeight: 1.2, letterSpacing: 0 },
      '& .footer': {
        float: 'none',
        display: 'flex',
        width: 'fit-content',
        margin: '2px 0 0 auto',
        padding: '2px 8px',
        borderRadius: 10,
        backgroundColor: withAlpha(roles.surface, 0.6),
      },
    },
  }
})
