import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { useLingeringRows } from './use_lingering_rows'

function Rows({ names }: { names: readonly string[] }) {
  const { rows, hasGone } = useLingeringRows(names)
  return rows.map((name) => (
    <p key={name} inert={hasGone(name)}>
      {name}
    </p>
  ))
}
