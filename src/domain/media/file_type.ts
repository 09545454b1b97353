const fileTypes = ['unknown', 'image', 'voice', 'video', 'file'] as const

/** The kind of a stored file. The names are folders on the device. */
export type FileType = (typeof fileTypes)[number]

/** Whether a text names a kind. */
export const isFileType = (text: unknown): text is FileType => fileTypes.some((type) => type === text)

/** The number that stands for a kind in stored records. */
export function fileTypeValue(type: FileType): number {
  return fileTypes.indexOf(type)
}

export function fileTypeFromValue(value: number): FileType {
  const type = fileTypes[value]
  if (type === undefined) {
    const values = fileTypes.map((_, index) => index).join(', ')
    throw new RangeError(`FileType.fromValue: unknown value ${value}. Valid values: [${values}]`)
  }
  return type
}
