import { Button, Typography } from '@mui/material'
import { createRoot } from 'react-dom/client'

const root = document.getElementById('root')
if (root) {
  createRoot(root).render(
    <>
      <Typography component="h1">The least that this view library can show</Typography>
      <Button variant="contained">Go on</Button>
    </>,
  )
}
