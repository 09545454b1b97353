import { pickFile } from '@/platform/files/pick_file'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { CropImageWidget } from '@/presentation/shared/pictures/crop_image_widget'

/**
 * Lets the user choose or take a picture, and then crop it. Returns null if they cancel, or if the picture cannot be
 * used.
 */
export async function pickProfilePhoto(navigator: AppNavigator): Promise<Blob | null> {
  const picture = await pickFile('image/*')
  const photo = picture && (await CropImageWidget.show(navigator, picture, { aspectRatio: 1, circle: true }))
  return photo ?? null
}
