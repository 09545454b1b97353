import type { Theme } from '@mui/material/styles'
import { colorRoles } from './color_roles'
import { black, white, withAlpha } from './colors'
import { lightDark } from './light_dark'
import type { TextStyleName } from './typography'
import { unmirrored } from './unmirrored'

const { primary, secondary } = colorRoles

const receivedText = lightDark('#172426', '#e8f1f1')
const sentText = lightDark('#172426', '#f1fafa')
const floating = lightDark(white(0.7), black(0.54))
const sentAccent = '#2499a0'
/** The accent colour of sent bubbles, with enough contrast for text. */
const sentTitle = lightDark('#00626a', '#9be4ea')

const text =
  (style: TextStyleName, color: string, changes: { lineHeight?: number; fontWeight?: number } = {}) =>
  (theme: Theme) => ({ ...theme.typography[style], color, ...changes })

/** Styles for private chats, to be used in `sx`. Sent bubbles are on the right in every language. */
export const ChatTheme = {
  backgroundDecoration: {
    // An angle, because a named corner would be mirrored. It runs from corner to corner on a phone's screen.
    background: `linear-gradient(156deg, ${lightDark('#aacfd1', '#102d32')}, ${lightDark('#bdceba', '#1b302f')}, ${lightDark('#d0c0ae', '#302a25')})`,
  },
  receivedBubbleDecoration: {
    backgroundColor: lightDark(white(0.88), '#26383a'),
    [unmirrored('borderRadius')]: '16px 16px 16px 0',
  },
  sentBubbleDecoration: {
    backgroundColor: lightDark('#d3f4f2', '#245158'),
    [unmirrored('borderRadius')]: '16px 16px 0 16px',
  },
  receivedMessageTextStyle: text('bodyMedium', receivedText, { lineHeight: 1.4 }),
  sentMessageTextStyle: text('bodyMedium', sentText, { lineHeight: 1.4 }),
  /** The time in a received bubble. */
  timeLeftTextStyle: text('labelSmall', lightDark(secondary, primary)),
  /** The time in a sent bubble. */
  timeRightTextStyle: text('labelSmall', lightDark(primary, secondary)),
  widgetIconColor: lightDark(black(0.87), white(0.7)),
  scrollButtonDecoration: { backgroundColor: floating, borderRadius: '30px' },
  unreadCountDecoration: { backgroundColor: floating, borderRadius: '60px' },

  /** The quoted message in a bubble that answers it. */
  replyPreview: (isSent: boolean) => {
    const accentColor = isSent ? sentAccent : primary
    return {
      accentColor,
      backgroundColor: isSent ? withAlpha(sentAccent, 0.15) : withAlpha(primary, 0.1),
      titleTextStyle: text('labelMedium', isSent ? sentTitle : primary, { fontWeight: 700 }),
      subtitleTextStyle: text('bodySmall', isSent ? sentText : receivedText),
    }
  },
}
