/*
 * Shows pictures in messages through their life: moving to or from the device, hidden behind a
 * timed reveal, expired, damaged and opened full screen. Frame gives each one its size and rounded
 * clipping, and Row lays the frames on the chat background. Inside a Frame a SecureImage comes
 * first and an overlay, where there is one, follows it and so lies on top. Callbacks for transfers
 * and reveals do nothing, so those states stay still.
 */
import { Box, Button, Stack } from '@mui/material'
import type { ReactNode } from 'react'
import { ChatTheme } from '@/core/theme/chat_theme'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { EphemeralRevealOverlay, ExpiredMediaPlaceholder } from '@/presentation/shared/media/ephemeral_media'
import { FullScreenImageGallery } from '@/presentation/shared/media/full_screen_image_gallery'
import { MediaAttachmentKindSheet } from '@/presentation/shared/media/media_attachment_kind_sheet'
import { type FileOnItsWay, MediaTransferOverlay } from '@/presentation/shared/media/media_transfer_overlay'
import { frameOf } from '@/presentation/shared/media/picture_frame'
import { SecureImage } from '@/presentation/shared/media/secure_image'
import { sampleBlurHash } from '@/presentation/shared/testing/sample_services'
import type { GallerySection } from '../section'

const nothing = () => {}
/**
 * The path is also the React key and the gallery id, so it must be unique. The shapes are 4:3, a
 * tall 2:7 and a wide 4:1, which puts the frame calculation to the test at both extremes.
 */
const pictures = [
  { path: 'picture', width: 1024, height: 768 },
  { path: 'long picture', width: 400, height: 1400 },
  { path: 'wide picture', width: 1400, height: 350 },
]

function Frame({
  width = 1024,
  height = 768,
  children,
}: {
  width?: number
  height?: number
  children: ReactNode
}) {
  // frameOf returns the fit along with the size. It is taken out here so that the rest can be
  // spread into sx as pure dimensions. The relative position lets overlays be placed against the
  // frame.
  const { fit: _, ...size } = frameOf({ width, height }, { width: 180, height: 180 })
  return (
    <Box sx={{ ...size, position: 'relative', borderRadius: '12px', overflow: 'hidden' }}>{children}</Box>
  )
}

/**
 * The chat decoration is spread last, so it wins over the layout values where both set the same
 * property.
 */
function Row({ children }: { children: ReactNode }) {
  return (
    <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1, padding: 1, ...ChatTheme.backgroundDecoration }}>
      {children}
    </Stack>
  )
}

function OnTheirWay() {
  // The starting point for the entries below, which copy it and override only what differs. The
  // third entry, for instance, keeps the "preparing" stage from here.
  const file: FileOnItsWay = {
    status: 'waiting',
    phase: { stage: 'preparing' },
    isHere: false,
    size: 2_400_000,
  }
  const files: FileOnItsWay[] = [
    file,
    { ...file, status: 'moving', phase: { stage: 'downloading', fraction: 0.4 } },
    { ...file, status: 'moving', isHere: true },
    { ...file, status: 'moving', isHere: true, phase: { stage: 'encoding', fraction: 0.7 } },
    { ...file, status: 'stopped', isHere: true },
  ]
  // Three files are "moving", so the status alone would repeat as a key; adding the stage makes it
  // unique. Two new entries sharing both would collide. With a null path, the blur hash is the one
  // thing SecureImage has to draw.
  return (
    <Row>
      {files.map((each) => (
        <Frame key={`${each.status} ${each.phase.stage}`}>
          <SecureImage path={null} blurHash={sampleBlurHash} />
          <MediaTransferOverlay file={each} onStart={nothing} onCancel={nothing} />
        </Frame>
      ))}
    </Row>
  )
}

/**
 * The image overlay is given no length, whereas the video passes 75 seconds, which is over a
 * minute. The expired placeholder stands in a received bubble instead of a Frame, as it has no
 * picture to size.
 */
function Timed() {
  return (
    <Row>
      <Frame>
        <SecureImage path={null} blurHash={sampleBlurHash} />
        <EphemeralRevealOverlay medium="image" onReveal={nothing} />
      </Frame>
      <Frame>
        <SecureImage path={null} blurHash={sampleBlurHash} />
        <EphemeralRevealOverlay medium="video" seconds={75} onReveal={nothing} />
      </Frame>
      <Box sx={ChatTheme.receivedBubbleDecoration}>
        <ExpiredMediaPlaceholder />
      </Box>
    </Row>
  )
}

function Pictures() {
  const navigator = useNavigator()
  // Opens the gallery on the tapped picture. initialId is matched by path, so it has to be one of
  // the ids built from the same list.
  const open = (path: string) =>
    navigator.push(() => (
      <FullScreenImageGallery
        initialId={path}
        items={pictures.map(({ path, ...size }) => ({
          ...size,
          id: path,
          view: <SecureImage path={path} blurHash={sampleBlurHash} />,
        }))}
      />
    ))
  // Frame keeps the fit to itself, so it is worked out again here; the 180 by 180 box must stay
  // equal to the one in Frame, or fit and size would disagree. The two damaged pictures, with and
  // without a blur hash, are not in the list and cannot be opened.
  return (
    <Row>
      {pictures.map(({ path, ...size }) => (
        <button
          key={path}
          type="button"
          aria-label={path}
          style={{ all: 'unset' }}
          onClick={() => open(path)}
        >
          <Frame {...size}>
            <SecureImage
              path={path}
              blurHash={sampleBlurHash}
              fit={frameOf(size, { width: 180, height: 180 }).fit}
            />
          </Frame>
        </button>
      ))}
      <Frame>
        <SecureImage path="damaged" blurHash={sampleBlurHash} />
      </Frame>
      <Frame width={120} height={120}>
        <SecureImage path="damaged" />
      </Frame>
    </Row>
  )
}

function Attaching() {
  const navigator = useNavigator()
  // These are text keys, passed untranslated. The kind chosen in the sheet is not used.
  const open = () =>
    MediaAttachmentKindSheet.show(navigator, {
      title: 'workout.movement.add_attachment',
      image: 'workout.movement.add_image',
      video: 'workout.movement.add_video',
      hint: 'workout.movement.attachment_size_hint',
    })
  return <Button onClick={open}>Attach</Button>
}

export const section: GallerySection = {
  title: 'Pictures in messages',
  examples: { pictures: Pictures, 'on their way': OnTheirWay, timed: Timed, attaching: Attaching },
}
