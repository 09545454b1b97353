import type { Key, ReactNode } from 'react'
import { VisuallyHidden } from './visually_hidden'

interface SpokenProps {
  /** Identifies the news, so that the same words are read out again for other news. */
  news: Key | undefined
  children: ReactNode
}

/** Makes screen readers announce news by themselves. Has to be on the page before the news comes. */
export function Spoken({ news, children }: SpokenProps) {
  return (
    <VisuallyHidden>
      <span role="status">{children && <span key={news}>{children}</span>}</span>
    </VisuallyHidden>
  )
}
