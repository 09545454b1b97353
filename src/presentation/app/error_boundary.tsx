import { Component, type ReactNode } from 'react'
import { useRoute } from '@/platform/navigation/navigator_view'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'

interface ErrorBoundaryProps {
  onError: (error: unknown, componentStack: string) => void
  /** Replaces the error message, for views that the user can do without. */
  fallback?: ReactNode
  children: ReactNode
}

/** Shows an error message and a retry button in place of views that cannot be rendered or whose code did not load. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown, { componentStack }: { componentStack?: string | null }) {
    this.props.onError(error, componentStack ?? '')
  }

  override render() {
    if (!this.state.failed) return this.props.children
    if (this.props.fallback !== undefined) return this.props.fallback
    return <Failure onRetry={() => this.setState({ failed: false })} />
  }
}

function Failure({ onRetry }: { onRetry: () => void }) {
  const feedback = <AppRetryFeedback onRetry={onRetry} />
  // A page has lost its bar, too, and with it the "back" button.
  return useRoute()?.kind === 'page' ? <AppScaffold title="">{feedback}</AppScaffold> : feedback
}
