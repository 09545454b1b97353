/*
 * Draws an exercising person as an SVG string, from fixed coordinates and without any drawing
 * library. The pose selects a set of joints, which are joined into thick polylines for legs, trunk
 * and arms. The tool is drawn around 0,0 and then moved to each hand, so one drawing fits all
 * poses. Later elements cover earlier ones, so the order in the template decides what lies in
 * front.
 */
import type { Pose, Tool } from './starting_movements.ts'

/** The positions of a figure's joints as "x,y", in a picture of 120 by 90 units. The figure stands at y = 80. */
interface Posture {
  /**
   * The centre of the head's circle, and the only joint that is split into x and y.
   */
  head: string
  /**
   * Where the trunk ends and each arm begins.
   */
  shoulder: string
  hip: string
  /** For each arm, the positions of elbow and hand. */
  arms: string[]
  /** For each leg, the positions of knee and foot. */
  legs: string[]
  /** Both ends of the bench or bar that carries the figure. */
  support?: string
}

/**
 * Leaves out the arms, which each standing pose adds. A leg is one string, so that it can follow
 * the hip directly: "60,55 57,67 56,80" runs from hip over knee to foot.
 */
const upright = { head: '60,23', shoulder: '60,34', hip: '60,55', legs: ['57,67 56,80', '63,67 64,80'] }
const bent = { head: '77,37', shoulder: '67,43', hip: '46,51', legs: ['53,65 50,80'] }
/**
 * Leaves out the legs, because the two poses that spread it differ only there. The hand is at y =
 * 80, level with the feet.
 */
const onHands = { head: '89,55', shoulder: '79,60', hip: '55,66', arms: ['81,70 81,80'] }
const straightLeg = '41,73 27,80'

/**
 * The Record type makes the compiler demand a posture for each pose. Points are absolute, so
 * moving a hip or shoulder also bends the limbs attached to it.
 */
const postures: Record<Pose, Posture> = {
  stand: { ...upright, arms: ['64,45 64,56'] },
  curl: { ...upright, arms: ['61,47 72,41'] },
  reach: { ...upright, arms: ['71,37 83,36'] },
  overhead: { ...upright, arms: ['69,26 65,12'] },
  raise: { ...upright, arms: ['48,35 35,34', '72,35 85,34'] },
  bend: { ...bent, arms: ['67,55 66,67'] },
  row: { ...bent, arms: ['58,54 66,62'] },
  plank: { ...onHands, legs: [straightLeg] },
  climb: { ...onHands, legs: [straightLeg, '70,74 57,79'] },
  squat: { head: '65,30', shoulder: '60,41', hip: '47,61', arms: ['66,51 68,41'], legs: ['67,62 60,80'] },
  crunch: { head: '37,57', shoulder: '44,65', hip: '60,76', arms: ['50,56 57,62'], legs: ['75,62 83,80'] },
  kneel: { head: '71,39', shoulder: '64,48', hip: '52,63', arms: ['71,57 78,66'], legs: ['57,79 40,79'] },
  lunge: {
    head: '58,25',
    shoulder: '58,36',
    hip: '58,57',
    arms: ['60,47 60,58'],
    legs: ['51,75 38,80', '74,62 74,80'],
  },
  jump: {
    head: '60,15',
    shoulder: '60,26',
    hip: '60,46',
    arms: ['51,20 47,9', '69,20 73,9'],
    legs: ['54,57 50,68', '66,57 70,68'],
  },
  lie: {
    head: '31,50',
    shoulder: '42,53',
    hip: '63,54',
    arms: ['45,41 43,28'],
    legs: ['78,57 78,80'],
    support: '27,60 68,60',
  },
  sit: {
    head: '48,29',
    shoulder: '48,40',
    hip: '51,61',
    arms: ['59,48 72,43'],
    legs: ['69,61 73,79'],
    support: '42,67 60,67',
  },
  hang: {
    head: '66,24',
    shoulder: '60,32',
    hip: '59,53',
    arms: ['58,21 60,10'],
    legs: ['61,65 52,74'],
    support: '36,10 84,10',
  },
}

const steel = '#3b4350'

/**
 * Sets no fill or line caps: these come from the surrounding group in the picture. Outside it, SVG
 * would fill the polyline with black. It has to stand above `tools`, which calls it while the
 * module loads.
 */
const line = (points: string, width: number, colour = steel) =>
  `<polyline points="${points}" stroke="${colour}" stroke-width="${width}"/>`

/** SVG elements, drawn around the hand at 0,0. */
const tools: Record<Tool, string> = {
  barbell: `<circle r="9" stroke="${steel}" stroke-width="4"/><circle r="2" fill="${steel}"/>`,
  dumbbells: line('-6,0 6,0', 3) + line('-6,-3 -6,3', 4) + line('6,-3 6,3', 4),
  kettlebell: `<circle cy="8" r="6" fill="${steel}"/>${line('-3,4 0,0 3,4', 2)}`,
  cable: '',
  nothing: '',
}

/** Draws a person who does an exercise, as SVG. */
export function drawFigure({ pose, tool, hue }: { pose: Pose; tool: Tool; hue: number }): string {
  // Without a support, the polyline gets no points and draws nothing, so the template needs no
  // condition.
  const { head, shoulder, hip, arms, legs, support = '' } = postures[pose]
  const [x, y] = head.split(',')
  const skin = '#c98d66'
  // Keeps the second point of each arm: "64,45 64,56" gives "64,56".
  const hands = arms.map((arm) => arm.split(' ')[1])
  // Also serves as the flag for the cables: only if it is not empty does a line run from each hand
  // to the post.
  const post = tool === 'cable' ? line('112,10 112,80', 4) : ''
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 90" width="960" height="720">
    <rect width="120" height="90" fill="hsl(${hue} 45% 86%)"/>
    <rect y="82" width="120" height="8" fill="hsl(${hue} 30% 72%)"/>
    <g fill="none" stroke-linecap="round" stroke-linejoin="round">
      ${line(support, 4, '#6b7280')}
      ${legs.map((leg) => line(`${hip} ${leg}`, 7, '#2f3a4f')).join('')}
      ${line(`${shoulder} ${hip}`, 10, `hsl(${(hue + 180) % 360} 55% 42%)`)}
      <circle cx="${x}" cy="${y}" r="6.5" fill="${skin}"/>
      ${post}${hands.map((hand) => (post ? line(`${hand} 112,14`, 1) : '')).join('')}
      ${hands.map((hand) => `<g transform="translate(${hand})">${tools[tool]}</g>`).join('')}
      ${arms.map((arm) => line(`${shoulder} ${arm}`, 5, skin)).join('')}
    </g>
  </svg>`
}
