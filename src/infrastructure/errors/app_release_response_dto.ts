import { anyInteger, anyText, mapOf, object, orNull } from '@/core/json/json_reader'

/** What the platform service says of the newest release; it may leave out anything. */
export interface AppReleaseResponseDto {
  latestVersionName: string | null
  latestVersionCode: number | null
  minSupportedVersionCode: number | null
  /** By language. */
  releaseNotes: Record<string, string> | null
  downloadUrl: string | null
}

export const readAppReleaseResponse = object<AppReleaseResponseDto>((field) => ({
  latestVersionName: field('latestVersionName', anyText, null),
  latestVersionCode: field('latestVersionCode', orNull(anyInteger), null),
  minSupportedVersionCode: field('minSupportedVersionCode', orNull(anyInteger), null),
  releaseNotes: field('releaseNotes', orNull(mapOf(anyText)), null),
  downloadUrl: field('downloadUrl', anyText, null),
}))
