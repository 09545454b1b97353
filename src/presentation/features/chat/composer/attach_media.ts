import { pickFile } from '@/platform/files/pick_file'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { MediaAttachmentKindSheet } from '@/presentation/shared/media/media_attachment_kind_sheet'
import { VideoPreviewPage } from '@/presentation/shared/media/video_preview_page'
import { CropImageWidget } from '@/presentation/shared/pictures/crop_image_widget'
import type { PrivateMessageCubit } from '../private_message_cubit'

type Chat = Pick<PrivateMessageCubit, 'sendImage' | 'sendVideo'>

const sheetTexts = {
  title: 'label.attach_media',
  image: 'label.image',
  video: 'label.chat_video',
} as const

/** Lets the user pick a picture or video, crop or trim it, and sends it. */
export async function attachMedia(navigator: AppNavigator, chat: Chat): Promise<void> {
  const option = await MediaAttachmentKindSheet.show(navigator, sheetTexts)
  if (option === 'image') await attachPicture(navigator, chat)
  if (option === 'video') await attachVideo(navigator, chat)
}

async function attachPicture(navigator: AppNavigator, chat: Chat): Promise<void> {
  const picture = await pickFile('image/*')
  const cropped = picture && (await CropImageWidget.show(navigator, picture))
  if (cropped) chat.sendImage(cropped, picture.name)
}

async function attachVideo(navigator: AppNavigator, chat: Chat): Promise<void> {
  const video = await pickFile('video/*')
  const selection = video && (await VideoPreviewPage.show(navigator, video))
  if (selection) chat.sendVideo(video, video.name, selection)
}
