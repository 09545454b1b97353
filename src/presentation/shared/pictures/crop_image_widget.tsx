import CheckRounded from '@mui/icons-material/CheckRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import { Box, Button, CircularProgress } from '@mui/material'
import { useEffect, useRef, useState } from 'react'
import { ImageProcessingService } from '@/application/media/image_processing_service'
import { useTranslate } from '@/core/texts/translate'
import { black, white } from '@/core/theme/colors'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { keepTouches } from '@/platform/taps/keep_touches'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { drawPart } from './draw_part'
import { useObjectUrl } from './use_object_url'
import { useZoom } from './use_zoom'

export interface CropOptions {
  /** The aspect ratio (width divided by height) of the part that is cut out; by default, that of the whole picture. */
  aspectRatio?: number
  /** Shows a round frame, for pictures that are shown round later. The result is still rectangular. */
  circle?: boolean
}

/** Lets the user crop a picture. Closes with the result as a JPEG; undefined if cancelled or not possible. */
export function CropImageWidget({ picture, ...options }: CropOptions & { picture: Blob }) {
  const translate = useTranslate()
  const close = useClose<Blob>()
  const images = useService(ImageProcessingService)
  const [shown, setShown] = useState<Blob | null>(null)
  const prepare = useRef(async () => {
    const showable = await images.makeShowable(picture)
    if (showable.ok) return setShown(showable.value)
    SnackBarHelper.show(translate.explain(showable.failure), { type: 'error' })
    close()
  })
  useEffect(() => void prepare.current(), [])
  const url = useObjectUrl(shown)
  return (
    <Box sx={pageStyle}>
      {url ? (
        <Cropping url={url} {...options} />
      ) : (
        <CircularProgress color="inherit" sx={{ margin: 'auto' }} />
      )}
    </Box>
  )
}

function Cropping({ url, aspectRatio, circle = false }: CropOptions & { url: string }) {
  const translate = useTranslate()
  const close = useClose<Blob>()
  const frame = useRef<HTMLDivElement>(null)
  const image = useRef<HTMLImageElement>(null)
  const [ratio, setRatio] = useState<number | null>(null)
  const [isDrawing, setDrawing] = useState(false)
  const { fitZoom, handlers, onWheel } = useZoom({ frame, content: image, maxScale: 4 })

  const refuse = () => {
    SnackBarHelper.show(translate.get('errors.gallery_invalid_image'), { type: 'error' })
    close()
  }
  const cut = () => {
    if (!image.current || !frame.current) return
    setDrawing(true)
    const { scale, x, y } = fitZoom()
    const pixels = image.current.naturalWidth / (image.current.offsetWidth * scale)
    const part = { left: -x, top: -y, width: frame.current.clientWidth, height: frame.current.clientHeight }
    drawPart(image.current, part, pixels).then(close, refuse)
  }

  const frameRatio = aspectRatio ?? ratio ?? 1
  return (
    <>
      <Box ref={keepTouches} {...handlers} onWheel={onWheel} sx={stageStyle}>
        <Box
          ref={frame}
          sx={{
            position: 'relative',
            width: `min(100cqw - 32px, (100cqh - 32px) * ${frameRatio})`,
            aspectRatio: frameRatio,
          }}
        >
          <img
            ref={image}
            src={url}
            alt=""
            draggable={false}
            onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) =>
              setRatio(naturalWidth / naturalHeight)
            }
            onError={refuse}
            style={{
              position: 'absolute',
              top: 0,
              left: 0,
              maxWidth: 'none',
              // The picture covers the whole frame.
              ...((ratio ?? 1) > frameRatio ? { height: '100%' } : { width: '100%' }),
            }}
          />
          <Box sx={{ ...shadeStyle, borderRadius: circle ? '50%' : 0 }} />
        </Box>
      </Box>
      <Box sx={{ display: 'flex', gap: '12px', padding: '16px' }}>
        <Button fullWidth color="inherit" startIcon={<CloseRounded />} onClick={() => close()}>
          {translate.get('label.cancel')}
        </Button>
        <Button
          fullWidth
          variant="filled"
          disabled={ratio === null || isDrawing}
          startIcon={isDrawing ? <CircularProgress size={20} /> : <CheckRounded />}
          onClick={cut}
        >
          {translate.get('label.confirm_selection')}
        </Button>
      </Box>
    </>
  )
}

CropImageWidget.show = (navigator: AppNavigator, picture: Blob, options: CropOptions = {}) =>
  navigator.push<Blob>(() => <CropImageWidget picture={picture} {...options} />)

const pageStyle = {
  display: 'flex',
  flexDirection: 'column',
  height: '100%',
  paddingTop: 'env(safe-area-inset-top)',
  paddingBottom: 'env(safe-area-inset-bottom)',
  backgroundColor: black(1),
  color: white(1),
} as const

const stageStyle = {
  flex: 1,
  display: 'grid',
  placeItems: 'center',
  minHeight: 0,
  overflow: 'hidden',
  containerType: 'size',
  touchAction: 'none',
} as const

/** Darkens everything outside of the frame. */
const shadeStyle = {
  position: 'absolute',
  inset: 0,
  outline: `2px solid ${white(0.9)}`,
  boxShadow: `0 0 0 100vmax ${black(0.6)}`,
  pointerEvents: 'none',
} as const
