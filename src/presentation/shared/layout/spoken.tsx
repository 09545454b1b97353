import type { Key, ReactNode } from 'react'
import { VisuallyHidden } from './visually_hidden'

interface SpokenProps {
  /** The same words are said again for other news. */
  news: Key | undefined
  children: ReactNode
}

/** Says what is new, by itself, to whoever listens instead of reading. It has to be there before the news is. */
export function Spoken({ news, children }: SpokenProps) {
  return (
    <VisuallyHidden>
      <span role="status">{children && <span key={news}>{children}</span>}</span>
    </VisuallyHidden>
  )
}
