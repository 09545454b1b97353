// People whom the local services create have drawn photos, so that lists show pictures before anybody uploads one.

const drawn = '00000000'

/** An id that sorts before those of uploaded files: clients take the photo with the greatest id for the newest. */
const portraitIdOf = (userId: string): string => drawn + userId.slice(8)

/** The drawn photo as an entry of a profile's gallery. */
export const portraitOf = (userId: string) => ({
  file_id: portraitIdOf(userId),
  file_path: `portraits/${portraitIdOf(userId)}`,
  total_size: 4096,
  mime_type: 'image/jpeg',
  blur_hash: 'UOG,0Rt8YRtT?vj[RQof4@a#-Nf5.9ofROWB',
})

/** Returns the drawn photo with this id as SVG; undefined for other ids, such as those of uploaded files. */
export function drawPortrait(fileId: string): string | undefined {
  if (!fileId.startsWith(drawn)) return undefined
  const [hue, tone, skin] = [9, 14, 19].map((at) => Number.parseInt(fileId.slice(at, at + 4), 16))
  const background = `hsl(${(hue ?? 0) % 360} 45% 72%)`
  const clothes = `hsl(${(tone ?? 0) % 360} 50% 40%)`
  const face = `hsl(26 45% ${45 + ((skin ?? 0) % 35)}%)`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100" width="1024" height="1024">
    <rect width="100" height="100" fill="${background}"/>
    <ellipse cx="50" cy="104" rx="38" ry="34" fill="${clothes}"/>
    <rect x="43" y="58" width="14" height="18" rx="7" fill="${face}"/>
    <circle cx="50" cy="42" r="20" fill="${face}"/>
    <path d="M29 43a21 21.5 0 0 1 42 0c-7-3-12-9-14-14-6 8-16 13-28 14z" fill="hsl(24 30% 18%)"/>
  </svg>`
}
