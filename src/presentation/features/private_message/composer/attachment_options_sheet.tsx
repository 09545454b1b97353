import ImageOutlined from '@mui/icons-material/ImageOutlined'
import VideoLibraryOutlined from '@mui/icons-material/VideoLibraryOutlined'
import { Box, ButtonBase, type SvgIcon, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/widgets/sheet_handle'

export type AttachmentOption = 'image' | 'video'

/** What can be sent besides words. */
export function AttachmentOptionsSheet() {
  const translate = useTranslate()
  const close = useClose<AttachmentOption>()
  return (
    <>
      <SheetHandle />
      <Box sx={{ padding: '0 16px calc(16px + env(safe-area-inset-bottom))' }}>
        <Typography component="h2" variant="titleLarge">
          {translate.get('label.attach_media')}
        </Typography>
        <Box sx={{ display: 'flex', gap: '12px', marginTop: '16px' }}>
          <KindCard
            icon={ImageOutlined}
            label={translate.get('label.attach_image')}
            onTap={() => close('image')}
          />
          <KindCard
            icon={VideoLibraryOutlined}
            label={translate.get('label.attach_video')}
            onTap={() => close('video')}
          />
        </Box>
      </Box>
    </>
  )
}

AttachmentOptionsSheet.show = (navigator: AppNavigator) =>
  navigator.push<AttachmentOption>(() => <AttachmentOptionsSheet />, { kind: 'sheet' })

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
