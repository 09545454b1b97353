import type { Pose, Tool } from './starting_movements.ts'

type Point = [x: number, y: number]

/** Where the joints are, on a field of 120 by 90 whose floor is at 80. Limbs go outward from the body. */
interface Posture {
  head: Point
  shoulder: Point
  hip: Point
  arms: [elbow: Point, hand: Point][]
  legs: [knee: Point, foot: Point][]
  /** What carries the figure: a bench or a bar. */
  support?: [Point, Point]
}

const upright = {
  head: [60, 23],
  shoulder: [60, 34],
  hip: [60, 55],
  legs: [
    [
      [57, 67],
      [56, 80],
    ],
    [
      [63, 67],
      [64, 80],
    ],
  ],
} satisfies Partial<Posture>

const bent = {
  head: [77, 37],
  shoulder: [67, 43],
  hip: [46, 51],
  legs: [
    [
      [53, 65],
      [50, 80],
    ],
  ],
} satisfies Partial<Posture>

const onHands = {
  head: [89, 55],
  shoulder: [79, 60],
  hip: [55, 66],
  arms: [
    [
      [81, 70],
      [81, 80],
    ],
  ],
} satisfies Partial<Posture>

const straightBack: Posture['legs'][number] = [
  [41, 73],
  [27, 80],
]

const postures: Record<Pose, Posture> = {
  stand: {
    ...upright,
    arms: [
      [
        [64, 45],
        [64, 56],
      ],
    ],
  },
  curl: {
    ...upright,
    arms: [
      [
        [61, 47],
        [72, 41],
      ],
    ],
  },
  reach: {
    ...upright,
    arms: [
      [
        [71, 37],
        [83, 36],
      ],
    ],
  },
  overhead: {
    ...upright,
    arms: [
      [
        [69, 26],
        [65, 12],
      ],
    ],
  },
  raise: {
    ...upright,
    arms: [
      [
        [48, 35],
        [35, 34],
      ],
      [
        [72, 35],
        [85, 34],
      ],
    ],
  },
  bend: {
    ...bent,
    arms: [
      [
        [67, 55],
        [66, 67],
      ],
    ],
  },
  row: {
    ...bent,
    arms: [
      [
        [58, 54],
        [66, 62],
      ],
    ],
  },
  squat: {
    head: [65, 30],
    shoulder: [60, 41],
    hip: [47, 61],
    arms: [
      [
        [66, 51],
        [68, 41],
      ],
    ],
    legs: [
      [
        [67, 62],
        [60, 80],
      ],
    ],
  },
  lunge: {
    head: [58, 25],
    shoulder: [58, 36],
    hip: [58, 57],
    arms: [
      [
        [60, 47],
        [60, 58],
      ],
    ],
    legs: [
      [
        [51, 75],
        [38, 80],
      ],
      [
        [74, 62],
        [74, 80],
      ],
    ],
  },
  lie: {
    head: [31, 50],
    shoulder: [42, 53],
    hip: [63, 54],
    arms: [
      [
        [45, 41],
        [43, 28],
      ],
    ],
    legs: [
      [
        [78, 57],
        [78, 80],
      ],
    ],
    support: [
      [27, 60],
      [68, 60],
    ],
  },
  sit: {
    head: [48, 29],
    shoulder: [48, 40],
    hip: [51, 61],
    arms: [
      [
        [59, 48],
        [72, 43],
      ],
    ],
    legs: [
      [
        [69, 61],
        [73, 79],
      ],
    ],
    support: [
      [42, 67],
      [60, 67],
    ],
  },
  hang: {
    head: [66, 24],
    shoulder: [60, 32],
    hip: [59, 53],
    arms: [
      [
        [58, 21],
        [60, 10],
      ],
    ],
    legs: [
      [
        [61, 65],
        [52, 74],
      ],
    ],
    support: [
      [36, 10],
      [84, 10],
    ],
  },
  plank: { ...onHands, legs: [straightBack] },
  climb: {
    ...onHands,
    legs: [
      straightBack,
      [
        [70, 74],
        [57, 79],
      ],
    ],
  },
  crunch: {
    head: [37, 57],
    shoulder: [44, 65],
    hip: [60, 76],
    arms: [
      [
        [50, 56],
        [57, 62],
      ],
    ],
    legs: [
      [
        [75, 62],
        [83, 80],
      ],
    ],
  },
  kneel: {
    head: [71, 39],
    shoulder: [64, 48],
    hip: [52, 63],
    arms: [
      [
        [71, 57],
        [78, 66],
      ],
    ],
    legs: [
      [
        [57, 79],
        [40, 79],
      ],
    ],
  },
  jump: {
    head: [60, 15],
    shoulder: [60, 26],
    hip: [60, 46],
    arms: [
      [
        [51, 20],
        [47, 9],
      ],
      [
        [69, 20],
        [73, 9],
      ],
    ],
    legs: [
      [
        [54, 57],
        [50, 68],
      ],
      [
        [66, 57],
        [70, 68],
      ],
    ],
  },
}

const between = (from: Point, to: Point, part: number): Point => [
  from[0] + (to[0] - from[0]) * part,
  from[1] + (to[1] - from[1]) * part,
]

const line = (points: Point[], width: number, colour: string) =>
  `<polyline points="${points.join(' ')}" stroke="${colour}" stroke-width="${width}"/>`

function drawTool(tool: Tool, hands: Point[]): string {
  const steel = '#3b4350'
  return hands
    .map(([x, y]) => {
      if (tool === 'barbell') {
        return `<circle cx="${x}" cy="${y}" r="9" stroke="${steel}" stroke-width="4"/><circle cx="${x}" cy="${y}" r="2" fill="${steel}"/>`
      }
      if (tool === 'dumbbells')
        return (
          line(
            [
              [x - 6, y],
              [x + 6, y],
            ],
            3,
            steel,
          ) +
          line(
            [
              [x - 6, y - 3],
              [x - 6, y + 3],
            ],
            4,
            steel,
          ) +
          line(
            [
              [x + 6, y - 3],
              [x + 6, y + 3],
            ],
            4,
            steel,
          )
        )
      if (tool === 'kettlebell')
        return (
          `<circle cx="${x}" cy="${y + 8}" r="6" fill="${steel}"/>` +
          line(
            [
              [x - 3, y + 4],
              [x, y],
              [x + 3, y + 4],
            ],
            2,
            steel,
          )
        )
      if (tool === 'cable')
        return (
          line(
            [
              [x, y],
              [112, 14],
            ],
            1,
            steel,
          ) +
          line(
            [
              [112, 10],
              [112, 80],
            ],
            4,
            steel,
          )
        )
      return ''
    })
    .join('')
}

/** Somebody training, as SVG. With `towards`, the figure is on its way to another posture. */
export function drawFigure(
  { pose, tool, hue }: { pose: Pose; tool: Tool; hue: number },
  { towards = pose, part = 0 }: { towards?: Pose; part?: number } = {},
): string {
  const from = postures[pose]
  const to = postures[towards]
  const at = (one: Point, other = one) => between(one, other, part)
  const limbs = (own: [Point, Point][], others: [Point, Point][]) =>
    own.map(([near, far], index) => [at(near, others[index]?.[0]), at(far, others[index]?.[1])] as const)
  const head = at(from.head, to.head)
  const shoulder = at(from.shoulder, to.shoulder)
  const hip = at(from.hip, to.hip)
  const arms = limbs(from.arms, to.arms)
  const legs = limbs(from.legs, to.legs)
  const skin = '#c98d66'
  const shirt = `hsl(${(hue + 180) % 360} 55% 42%)`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 90" width="960" height="720">
    <rect width="120" height="90" fill="hsl(${hue} 45% 86%)"/>
    <rect y="82" width="120" height="8" fill="hsl(${hue} 30% 72%)"/>
    <g fill="none" stroke-linecap="round" stroke-linejoin="round">
      ${from.support ? line(from.support, 4, '#6b7280') : ''}
      ${legs.map((leg) => line([hip, ...leg], 7, '#2f3a4f')).join('')}
      ${line([shoulder, hip], 10, shirt)}
      <circle cx="${head[0]}" cy="${head[1]}" r="6.5" fill="${skin}"/>
      ${drawTool(
        tool,
        arms.map(([, hand]) => hand),
      )}
      ${arms.map((arm) => line([shoulder, ...arm], 5, skin)).join('')}
    </g>
  </svg>`
}
