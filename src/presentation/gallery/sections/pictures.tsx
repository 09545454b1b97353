/*
 * Shows a blurred placeholder, the cropping of a picture chosen from the device, and a popup menu.
 * Cropping is the longest path: a file is picked, the crop view returns a part of it as a blob,
 * and the object URL of that blob feeds a zoomable image.
 */
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import FlagOutlined from '@mui/icons-material/FlagOutlined'
import { Button, Stack } from '@mui/material'
import { useState } from 'react'
import { pickFile } from '@/platform/files/pick_file'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { BlurHashView } from '@/presentation/shared/pictures/blur_hash_view'
import { CropImageWidget } from '@/presentation/shared/pictures/crop_image_widget'
import { useObjectUrl } from '@/presentation/shared/pictures/use_object_url'
import { ZoomableView } from '@/presentation/shared/pictures/zoomable_view'
import type { GallerySection } from '../section'

function Placeholder() {
  // The box has a fixed size and is positioned, so it can hold a child that is placed absolutely.
  return (
    <div style={{ position: 'relative', width: 160, height: 160 }}>
      <BlurHashView blurHash="LEHV6nWB2yk8pyo0adR*.7kCMdnj" />
    </div>
  )
}

function Crop() {
  const navigator = useNavigator()
  const [part, setPart] = useState<Blob | null>(null)
  const url = useObjectUrl(part)
  const crop = async (circle: boolean) => {
    const picture = await pickFile('image/*')
    // Without a file the function ends here and the earlier crop stays on screen.
    if (!picture) return
    // A circle needs equal sides, hence the ratio of 1; the other button passes no options.
    const chosen = await CropImageWidget.show(navigator, picture, circle ? { circle, aspectRatio: 1 } : {})
    // Leaving the crop view without a result stores null, which removes the earlier picture.
    setPart(chosen ?? null)
  }
  return (
    <Stack spacing={1} sx={{ alignItems: 'start' }}>
      <Button variant="outlined" onClick={() => crop(true)}>
        Circle
      </Button>
      <Button variant="outlined" onClick={() => crop(false)}>
        As it is
      </Button>
      {url && (
        <div style={{ width: 200, height: 200 }}>
          <ZoomableView maxScale={4} doubleTapScale={2.5}>
            <img src={url} alt="" style={{ width: '100%', height: '100%', objectFit: 'contain' }} />
          </ZoomableView>
        </div>
      )}
    </Stack>
  )
}

function Menu() {
  const navigator = useNavigator()
  const items = [
    { value: 'report', icon: FlagOutlined, label: 'Report' },
    { value: 'delete', icon: DeleteOutlineRounded, label: 'Delete', isDestructive: true },
  ]
  // The pressed button itself is the anchor of the menu. The chosen value is not used.
  return (
    <Button
      variant="outlined"
      onClick={({ currentTarget: anchor }) => showPopupMenu(navigator, { anchor, label: 'Photo', items })}
    >
      Open
    </Button>
  )
}

export const section: GallerySection = {
  title: 'Pictures',
  examples: { placeholder: Placeholder, crop: Crop, menu: Menu },
}
