import { Link, Typography } from '@mui/material'
import { Fragment, type MouseEvent } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'

interface PolicyNoticeProps {
  websiteOrigin: URL
  /** Returns whether the address was opened. */
  openLink: (address: string) => Promise<boolean>
}

const policies = new Map<string, TextKey>([
  ['terms', 'label.registration_terms'],
  ['privacy', 'label.registration_privacy'],
])

/** Says that users accept the terms and the privacy policy by continuing, with links to both. */
export function PolicyNotice({ websiteOrigin, openLink }: PolicyNoticeProps) {
  const translate = useTranslate()
  const open = async (event: MouseEvent<HTMLAnchorElement>) => {
    event.preventDefault()
    if (await openLink(event.currentTarget.href)) return
    SnackBarHelper.show(translate.get('errors.policy_link_unavailable'), { type: 'error' })
  }
  const pieces = translate.getByName('label.by_continuing_you_agree').split(/[{}]/)
  return (
    <Typography variant="bodyMedium" sx={{ marginTop: '8px', textAlign: 'center', textWrap: 'balance' }}>
      {pieces.map((piece) => {
        const title = policies.get(piece)
        return title ? (
          <Link
            key={piece}
            href={new URL(`/${translate.language}/${piece}`, websiteOrigin).href}
            // Until the application has loaded, `onClick` does not work, and the browser opens the link by itself.
            target="_blank"
            rel="noopener"
            onClick={open}
            // Makes the touch area higher than a line of text.
            sx={{ paddingBlock: '14px' }}
          >
            {translate.get(title)}
          </Link>
        ) : (
          <Fragment key={piece}>{piece}</Fragment>
        )
      })}
    </Typography>
  )
}
