import PersonSearchRounded from '@mui/icons-material/PersonSearchRounded'
import { Box, CircularProgress } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { LowercaseAlphanumericFormatter } from '@/presentation/shared/forms/lowercase_alphanumeric_formatter'
import { SearchField } from '@/presentation/shared/forms/search_field'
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
  const search = (wanted: string) => {
    setText(wanted)
    void cubit.search(wanted)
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
          <SearchField
            autoFocus
            value={text}
            onChanged={search}
            formatter={formatter}
            hint={translate.get('label.search.enter_user_name')}
            dir={text ? 'ltr' : undefined}
            enterKeyHint="search"
            autoCapitalize="none"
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
