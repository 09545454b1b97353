import CloseRounded from '@mui/icons-material/CloseRounded'
import PersonSearchRounded from '@mui/icons-material/PersonSearchRounded'
import SearchRounded from '@mui/icons-material/SearchRounded'
import { Box, CircularProgress, IconButton } from '@mui/material'
import { useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { LowercaseAlphanumericFormatter } from '@/presentation/shared/forms/lowercase_alphanumeric_formatter'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { FoundUserTile } from './found_user_tile'
import type { SearchCubit, SearchState } from './search_cubit'

const formatter = new LowercaseAlphanumericFormatter()

interface SearchPageProps {
  createCubit: () => SearchCubit
  onChosen: (userId: string) => void
}

/** Finds somebody by their user name. */
export function SearchPage({ createCubit, onChosen }: SearchPageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  const [text, setText] = useState('')
  const field = useRef<HTMLInputElement>(null)
  const search = (wanted: string) => {
    setText(wanted)
    void cubit.search(wanted)
  }
  const clear = () => {
    search('')
    field.current?.focus()
  }
  return (
    <AppScaffold
      title={translate.get('label.search_people')}
      barBottom={
        <Box
          sx={({ roles }) => ({
            padding: '0 16px 12px',
            '& .MuiInputBase-root': { backgroundColor: roles.surfaceContainerHigh },
          })}
        >
          <AppTextField
            ref={field}
            autoFocus
            value={text}
            onChanged={search}
            formatter={formatter}
            hint={translate.get('label.search.enter_user_name')}
            leadingIcon={SearchRounded}
            dir={text ? 'ltr' : undefined}
            enterKeyHint="search"
            autoCapitalize="none"
            autoComplete="off"
            trailing={
              text && (
                <IconButton aria-label={translate.get('label.search.clear')} onClick={clear}>
                  <CloseRounded />
                </IconButton>
              )
            }
          />
        </Box>
      }
    >
      <SearchResult state={state} onChosen={onChosen} onRetry={() => search(text)} />
    </AppScaffold>
  )
}

interface SearchResultProps {
  state: SearchState
  onChosen: (userId: string) => void
  onRetry: () => void
}

function SearchResult({ state, onChosen, onRetry }: SearchResultProps) {
  const translate = useTranslate()
  switch (state.status) {
    case 'initial':
      return <AppFeedback icon={PersonSearchRounded} title={translate.get('label.search.enter_user_name')} />
    case 'loading':
      return (
        <Box sx={{ display: 'grid', placeItems: 'center', height: '100%' }}>
          <CircularProgress />
        </Box>
      )
    case 'failure':
      return <AppRetryFeedback message={translate.get(state.messageKey)} onRetry={onRetry} />
    case 'success':
      return state.userId ? (
        <FoundUserTile userId={state.userId} onTap={onChosen} />
      ) : (
        <AppFeedback icon={PersonSearchRounded} title={translate.get('label.search.no_results')} />
      )
  }
}
