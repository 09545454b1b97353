import { pickFile } from '@/platform/files/pick_file'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { CropImageWidget } from '@/presentation/shared/widgets/crop_image_widget'
import type { PrivateMessageBloc } from '../private_message_bloc'
import { ProcessAndSendImageEvent } from '../private_message_event'
import { AttachmentOptionsSheet } from './attachment_options_sheet'

type Chat = Pick<PrivateMessageBloc, 'add'>

/** Lets the user choose what to send, and what of it. */
export async function attachMedia(navigator: AppNavigator, chat: Chat): Promise<void> {
  const option = await AttachmentOptionsSheet.show(navigator)
  if (option === 'image') await attachPicture(navigator, chat)
}

async function attachPicture(navigator: AppNavigator, chat: Chat): Promise<void> {
  const picture = await pickFile('image/*')
  const cropped = picture && (await CropImageWidget.show(navigator, picture))
  if (cropped) chat.add(new ProcessAndSendImageEvent(cropped, picture.name))
}
