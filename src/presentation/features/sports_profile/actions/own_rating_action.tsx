import StarOutlineRounded from '@mui/icons-material/StarOutlineRounded'
import { Button, Chip, DialogActions, DialogContent, DialogTitle } from '@mui/material'
import { useEffect, useState } from 'react'
import { localDigits } from '@/core/formats/local_digits'
import { useTranslate } from '@/core/texts/translate'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import type { OwnRatingCubit } from './own_rating_cubit'

interface SportsOwnRatingActionProps {
  createCubit: () => OwnRatingCubit
  /** Identifies what is rated: the user, the sport and the role. */
  subject: string
  /** Called after the viewer has rated the user, because the ratings on the profile have changed. */
  onChanged: () => void
}

/** A button to rate somebody. Shown only to viewers who work or have worked with this person. */
export function SportsOwnRatingAction({ createCubit, subject, onChanged }: SportsOwnRatingActionProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(createCubit, subject)
  const { rating, isBusy } = useCubitState(cubit)
  useNotices(cubit)
  useEffect(() => void cubit.load(), [cubit])
  if (!rating?.eligible) return null
  const edit = async () => {
    const score = await navigator.push<number>(() => <SportsScoreDialog current={rating.score} />, {
      kind: 'dialog',
    })
    if (score !== undefined && !cubit.isClosed && (await cubit.rate(score))) onChanged()
  }
  return (
    <Button variant="outlined" startIcon={<StarOutlineRounded />} disabled={isBusy} onClick={edit}>
      {translate.get(rating.score === null ? 'label.rate_relationship' : 'sports.rating.edit')}
    </Button>
  )
}

const scores = [1, 2, 3, 4, 5]

function SportsScoreDialog({ current }: { current: number | null }) {
  const translate = useTranslate()
  const close = useClose<number>()
  const [selected, select] = useState(current)
  return (
    <>
      <DialogTitle>{translate.get('label.rate_relationship')}</DialogTitle>
      <DialogContent sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', gap: '12px' }}>
        {scores.map((score) => (
          <Chip
            key={score}
            label={<bdi dir="ltr">{localDigits(`${score} / 5`, translate.language)}</bdi>}
            aria-pressed={score === selected}
            onClick={() => select(score)}
          />
        ))}
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.cancel')}</Button>
        <Button variant="filled" disabled={selected === null} onClick={() => close(selected ?? undefined)}>
          {translate.get('label.save')}
        </Button>
      </DialogActions>
    </>
  )
}
