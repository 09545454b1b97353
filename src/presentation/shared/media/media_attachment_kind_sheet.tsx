/*
 * Presents a bottom sheet with two cards, one for a picture and one for a video, and closes with
 * the kind that was tapped. Callers open it through show, which pushes the component on the
 * navigator with the given text keys. The sheet translates these keys itself, so that one sheet
 * can serve several places with different wording.
 */
import ImageOutlined from '@mui/icons-material/ImageOutlined'
import VideoLibraryOutlined from '@mui/icons-material/VideoLibraryOutlined'
import { Box, ButtonBase, type SvgIcon, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'

export type MediaAttachmentKind = 'image' | 'video'

interface MediaAttachmentKindSheetProps {
  title: TextKey
  /** The labels of the two cards. */
  image: TextKey
  video: TextKey
  hint?: TextKey
}

/** Asks what kind of file is to be attached. */
export function MediaAttachmentKindSheet({ title, image, video, hint }: MediaAttachmentKindSheetProps) {
  const translate = useTranslate()
  // This type argument and the one in show are written separately, so they have to be changed
  // together.
  const close = useClose<MediaAttachmentKind>()
  return (
    <>
      <SheetHandle />
      <Box sx={{ padding: '0 16px calc(16px + env(safe-area-inset-bottom))' }}>
        <Typography component="h2" variant="titleLarge">
          {translate.get(title)}
        </Typography>
        <Box sx={{ display: 'flex', gap: '12px', marginTop: '16px' }}>
          <KindCard icon={ImageOutlined} label={translate.get(image)} onTap={() => close('image')} />
          <KindCard icon={VideoLibraryOutlined} label={translate.get(video)} onTap={() => close('video')} />
        </Box>
        {hint && (
          <Typography variant="bodySmall" sx={{ marginTop: '12px', color: 'text.secondary' }}>
            {translate.get(hint)}
          </Typography>
        )}
      </Box>
    </>
  )
}

// The component is created inside the callback, with the texts that the caller passed. These are
// keys for translate, not finished sentences.
MediaAttachmentKindSheet.show = (navigator: AppNavigator, texts: MediaAttachmentKindSheetProps) =>
  navigator.push<MediaAttachmentKind>(() => <MediaAttachmentKindSheet {...texts} />, { kind: 'sheet' })

/**
 * The icon is renamed to Icon because JSX takes a lower-case tag for an HTML element. The label
 * arrives translated. With flex 1 and minWidth 0, both cards stay equally wide even if one label
 * is longer.
 */
function KindCard({ icon: Icon, label, onTap }: { icon: typeof SvgIcon; label: string; onTap: () => void }) {
  return (
    <ButtonBase
      onClick={onTap}
      sx={({ roles, typography }) => ({
        ...typography.labelLarge,
        flex: 1,
        flexDirection: 'column',
        gap: '8px',
        minWidth: 0,
        padding: '20px 8px',
        border: `1px solid ${roles.outlineVariant}`,
        borderRadius: '16px',
      })}
    >
      <Icon color="primary" sx={{ fontSize: 32 }} />
      {label}
    </ButtonBase>
  )
}
